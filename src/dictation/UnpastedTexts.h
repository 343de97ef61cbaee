#pragma once

#include "base/Task.h"

/// Why a text isn't pasted.
enum class Obstacle {
    notTaken, ///< or what it was to replace is gone
    otherPage,
    numbers,       ///< it would replace them
    clipboardHeld, ///< by another program
};

/// Shows a text that no window has taken. One alert has all of them until the user has closed it: the clipboard holds
/// only the last.
Task<> showUnpasted(QString text, Obstacle obstacle, bool isLate);
