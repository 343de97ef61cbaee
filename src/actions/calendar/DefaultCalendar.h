#pragma once

#include "config/Settings.h"

/// The name of the calendar for new events that don't specify one. Empty until the user has chosen one.
inline Setting<QString> defaultCalendar()
{
    return {&Settings::shared(), "defaultCalendar", QString()};
}
