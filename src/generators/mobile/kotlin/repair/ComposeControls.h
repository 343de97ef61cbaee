#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes for composables that aren't called as Material 3 declares them.
namespace ComposeControls {
/// Removes `onClick` from text fields, which don't have this parameter.
QString fixTextFieldIssues(const ScannedCode& source, const RepairContext&);
/// Moves the label of a switch or checkbox into a row with the control, because the control itself can't have a
/// label.
QString fixControlLabels(const ScannedCode& source, const RepairContext&);
/// Turns a card's elevation into an object, and padding into a modifier.
QString fixLayoutArguments(const ScannedCode& source, const RepairContext&);
/// Centers a column's children only horizontally, because Compose doesn't allow anything else.
QString fixColumnAlignment(const ScannedCode& source, const RepairContext&);
} // namespace ComposeControls
