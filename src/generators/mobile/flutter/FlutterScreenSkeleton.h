#pragma once

#include "generators/mobile/flutter/DartApp.h"

/// Writes one of the app's screens, complete except for its build method. The words of its name and purpose decide
/// whether it has lists of its models, forms for them, or both.
QString generateScreenSkeleton(const ScreenDefinition& screen, const DartApp& app);
