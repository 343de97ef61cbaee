#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes for the state of views, and for how screens are created.
namespace SwiftViews {
/// A view that only dismisses itself gets `dismiss` from the environment.
QString fixPresentationMode(const ScannedCode& source, const RepairContext&);
/// A date picker needs a date to edit, and a color picker needs a color.
QString fixPickerState(const ScannedCode& source, const RepairContext&);
/// Removes bindings from the arguments of planned screens, and the only argument of a screen that adds an item.
QString fixViewInstantiation(const ScannedCode& source, const RepairContext& context);
/// Screens from the plan are created without arguments, so their bindings become state. Other views keep theirs.
QString fixBindingToState(const ScannedCode& source, const RepairContext& context);
} // namespace SwiftViews
