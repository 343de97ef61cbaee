#pragma once

#include "base/Task.h"

/// Why a text isn't pasted.
enum class Obstacle {
    notTaken, ///< or what it was to replace is gone
    otherPage,
    numbers, ///< it would replace them
};

/// Shows a text that no window has taken. One alert has all of them until the user has closed it: the clipboard holds
/// only the last.
Task<> showUnpasted(QString text, bool isOnClipboard, Obstacle obstacle, bool isLate);
