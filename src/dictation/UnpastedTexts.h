#pragma once

#include "platform/Pasteboard.h"
#include "ui/windows/Attention.h"

/// Why text wasn't pasted.
enum class Obstacle {
    notAccepted,
    notReplaced,   ///< the selected text is gone or can't be changed, for example in an email that was received
    noKeys,        ///< the user hasn't allowed Quorin to press keys
    placeLeft,     ///< the user has switched to something else in the same window
    cells,         ///< the text doesn't fit into the selected cells, or would replace numbers or formulas
    clipboardHeld, ///< another program owns the clipboard
};

/// Shows text that couldn't be pasted where the user wanted it. Until the user closes the alert, it lists everything
/// that couldn't be pasted, because the clipboard only has the latest.
/// When the user has pasted the last one, they get their own copy back.
Task<> showUnpasted(QString text, Obstacle obstacle, Attention attention, Pasteboard::Contents userCopy);
