#pragma once

#include <functional>
#include <QDateTime>

/// Returns the current time. Unlike a timer, it continues while the computer sleeps, and it may jump in either
/// direction.
using WallClock = std::function<QDateTime()>;
