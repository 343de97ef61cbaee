#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// What the type of a screen is made with: nothing, or the item that it is about.
namespace ViewHead {
/// Why the app can't make it so, in words for the model; empty when it can, or when the file is no screen.
QString misfit(const ScannedCode& source, const RepairContext& context);
/// Adds the property for the item where the model has left it out.
QString addItem(const ScannedCode& source, const RepairContext& context);
/// Lets other files give the item: a private variable that one could give a value hides the initializer from them.
QString fixPrivateVariables(const ScannedCode& source, const RepairContext& context);
} // namespace ViewHead
