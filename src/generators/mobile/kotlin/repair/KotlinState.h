#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Passes over the variables that a screen declares.
namespace KotlinState {
/// State that is named like a number field is an Int, unless the screen converts it itself, as for a slider.
QString fixNumberState(const ScannedCode& source, const RepairContext& context);
/// A local `val` that is assigned to becomes a `var`.
QString fixValReassignment(const ScannedCode& source, const RepairContext&);
/// Arrays in state and arrays of models become lists. Others stay: Android's own calls take them.
QString fixArrays(const ScannedCode& source, const RepairContext& context);
} // namespace KotlinState
