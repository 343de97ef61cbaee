#pragma once

#include "generators/mobile/repair/RepairPass.h"

/// Repairs for Kotlin from models: types that don't match the app's models, controls and styles that Material 3 doesn't
/// have, and missing imports.
const QList<RepairPass>& composeRepairs();
