#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Makes calls match the initializer that a model's struct declares: replaces wrong labels, adds a creation
/// date, priority, or status, removes an unneeded date, and puts the arguments in order. A call that still
/// wouldn't match stays as it is.
QString fixInitializers(const ScannedCode& source, const RepairContext& context);
