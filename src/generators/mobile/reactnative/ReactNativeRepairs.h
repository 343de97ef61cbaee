#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Repairs for TypeScript from models: missing imports, plain style objects, and a missing export.
const QList<RepairPass>& reactNativeRepairs();
