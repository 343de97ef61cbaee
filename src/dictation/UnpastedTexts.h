#pragma once

#include "base/Task.h"
#include "ui/windows/Attention.h"

/// Why a text isn't pasted.
enum class Obstacle {
    notTaken,
    notReplaced, ///< what was selected is gone, or can't be changed: a received mail, of which a translation is wanted
    noKeys,      ///< the user hasn't allowed Quorin to press any
    placeLeft,   ///< by the user, who has turned to something else in the same window
    numbers,     ///< it would replace them
    clipboardHeld, ///< by another program
};

/// Shows a text that isn't pasted where it was asked for. One alert has all of them until the user has closed it: the
/// clipboard holds only the last.
Task<> showUnpasted(QString text, Obstacle obstacle, Attention asked);
