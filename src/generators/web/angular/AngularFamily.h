#pragma once

#include "generators/web/WebFamily.h"

/// Angular 17 with standalone components and signals.
WebFamily angularFamily();
