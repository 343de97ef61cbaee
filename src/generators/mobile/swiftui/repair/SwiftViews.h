#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes over the state of views, and over how screens are made.
namespace SwiftViews {
/// A view that only dismisses itself takes `dismiss` from the environment.
QString fixPresentationMode(const ScannedCode& source, const RepairContext&);
/// A date picker edits a date that is there, and a colour picker a colour.
QString fixPickerState(const ScannedCode& source, const RepairContext&);
/// A planned screen is given no binding, and one that adds an item no single value either.
QString fixViewInstantiation(const ScannedCode& source, const RepairContext& context);
/// A planned screen is made without arguments, so that its bindings become state. Other views keep theirs.
QString fixBindingToState(const ScannedCode& source, const RepairContext& context);
} // namespace SwiftViews
