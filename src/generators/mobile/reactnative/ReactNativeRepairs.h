#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// For the TypeScript that models write: missing imports, plain style objects, a missing export.
const QList<RepairPass>& reactNativeRepairs();
