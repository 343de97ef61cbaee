#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Calls the initializer of a model as its struct declares it: wrong labels are exchanged, a creation date, priority or
/// status is added, a needless date removed, and the arguments are put in order. A call that wouldn't fit even then
/// stays.
QString fixInitializers(const ScannedCode& source, const RepairContext& context);
