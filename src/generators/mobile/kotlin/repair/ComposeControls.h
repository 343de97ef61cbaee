#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes for composables that aren't called as Material 3 declares them.
namespace ComposeControls {
/// A text field has no `onClick`.
QString fixTextFieldIssues(const ScannedCode& source, const RepairContext&);
/// A switch or checkbox can't have a label, neither as an argument nor as a trailing lambda. It goes next
/// to the control, in a row.
QString fixControlLabels(const ScannedCode& source, const RepairContext&);
/// A card's elevation is an object, and padding is a modifier.
QString fixLayoutArguments(const ScannedCode& source, const RepairContext&);
/// A child of a column can be centered only horizontally.
QString fixColumnAlignment(const ScannedCode& source, const RepairContext&);
} // namespace ComposeControls
