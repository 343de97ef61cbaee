#pragma once

#include "generators/mobile/flutter/DartApp.h"

/// One of the app's screens, finished but for its build method. By the words of its name and purpose it gets lists of
/// its models, forms for them, or both.
QString generateScreenSkeleton(const ScreenDefinition& screen, const DartApp& app);
