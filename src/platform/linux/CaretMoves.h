#pragma once

#include "platform/Application.h"

#include <chrono>

/// What the user does in a window after which a text may no longer belong where its caret is: the last time for each.
/// Of the clicks that bring it to the front, only those on a link or between two letters count: who wants to write on
/// clicks behind the text.
struct CaretMoves
{
    using Time = std::chrono::steady_clock::time_point;

    Time inText; ///< a click into a text
    Time click;  ///< any other
    Time back;   ///< a click behind a text that brought the window to the front
    Time field;  ///< the last of those that was followed by typing
    Time key;    ///< one that moves the caret, or leads to the field for a search
    Time tab;
    Time turn; ///< what may lead to another page or file

    /// When the caret may last have been put elsewhere in this application.
    Time placed(const Application& application) const;
};
