#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// What a screen's type is created with: nothing, or the item that it's about.
namespace ViewHead {
/// Tells the model why the app can't create the view. Empty if it can, or if the file isn't a screen.
QString rejectionReason(const ScannedCode& source, const RepairContext& context);
/// Adds the property for the item if the model left it out.
QString addItem(const ScannedCode& source, const RepairContext& context);
/// Lets other files pass the item. A private variable with a default would hide the initializer from them.
QString fixPrivateVariables(const ScannedCode& source, const RepairContext& context);
} // namespace ViewHead
