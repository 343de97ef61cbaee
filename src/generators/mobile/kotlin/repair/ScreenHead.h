#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// The package and the head of a screen's function, which the navigation calls as the skeleton declares it.
namespace ScreenHead {
/// Why it can't be called so, in words for the model; empty when it can, or when the file is no screen.
QString misfit(const ScannedCode& source, const RepairContext& context);
/// Adds the parameters that the model has left out. They needn't be used.
QString addParameters(const ScannedCode& source, const RepairContext& context);
/// Puts the screen into the package of its folder, from where the navigation imports it.
QString fixPackage(const ScannedCode& source, const RepairContext& context);
} // namespace ScreenHead
