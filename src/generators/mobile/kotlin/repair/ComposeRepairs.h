#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// For the Kotlin that models write: types that don't fit the app's models, controls and styles that Material 3 doesn't
/// have, missing imports.
const QList<RepairPass>& composeRepairs();
