#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes for composables that are called otherwise than Material 3 declares them.
namespace ComposeControls {
/// A text field has no `onClick`.
QString fixTextFieldIssues(const ScannedCode& source, const RepairContext&);
/// A switch or a check box has no label, neither as an argument nor as a trailing lambda: it stands beside it in a row.
QString fixControlLabels(const ScannedCode& source, const RepairContext&);
/// A card's elevation is an object, and padding is a modifier.
QString fixLayoutArguments(const ScannedCode& source, const RepairContext&);
/// The child of a column is centred horizontally only.
QString fixColumnAlignment(const ScannedCode& source, const RepairContext&);
} // namespace ComposeControls
