#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// The package and the signature of a screen's function. The navigation relies on both matching the skeleton.
namespace ScreenHead {
/// Returns why the navigation can't call the function, for the model. Empty if it can, or if the file isn't a screen.
QString rejectionReason(const ScannedCode& source, const RepairContext& context);
/// Adds the parameters that the model left out, even if nothing uses them.
QString addParameters(const ScannedCode& source, const RepairContext& context);
/// Puts the screen into the package that matches its folder, because the navigation imports it from there.
QString fixPackage(const ScannedCode& source, const RepairContext& context);
} // namespace ScreenHead
