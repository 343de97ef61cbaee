#pragma once

#include <functional>
#include <QDateTime>

/// Tells the time of day, which unlike a timer goes on while the machine sleeps, and may jump either way.
using WallClock = std::function<QDateTime()>;
