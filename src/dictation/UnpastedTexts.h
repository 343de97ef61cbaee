#pragma once

#include "dictation/Transcript.h"
#include "platform/Pasteboard.h"

/// Why text wasn't pasted.
enum class Obstacle {
    notAccepted,
    notReplaced,   ///< the selected text is gone or can't be changed, for example in an email that was received
    noKeys,        ///< the user hasn't allowed Quorin to press keys
    placeLeft,     ///< the user has switched to something else in the same window
    cells,         ///< the text doesn't fit into the selected cells, or would replace numbers or formulas
    clipboardHeld, ///< another program owns the clipboard
};

/// Shows text that couldn't be pasted where the user wanted it, and is on the clipboard instead. Also lists the texts
/// for other places: when the user has pasted one, the next one takes its place on the clipboard. After the last one,
/// they get their own copy back.
Task<> showUnpasted(QString text, Obstacle obstacle, Transcript transcript, Pasteboard::Contents userCopy);

/// Whether the alert is showing text for the same letter or notes, so that this one has to wait as well. Otherwise, it
/// would be written first. In a form or an email, a click between two texts leads to another field.
bool belongsToUnpasted(const Transcript& transcript);

/// Returns the text behind the last one that the user hasn't pasted yet, so that they can paste both at once. Call
/// `showUnpasted` with the result. Returns nothing if there's no other text for the same place.
std::optional<QString> behindUnpasted(const QString& text, const Transcript& transcript);
