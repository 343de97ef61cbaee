#pragma once

#include "platform/Application.h"

#include <algorithm>
#include <chrono>

/// When the user last did something in a window that may have moved its cursor away from where text belongs. If a click
/// brings the window to the front, it counts only if it's on a link or between two letters, because users who want to
/// continue writing click after the text.
struct CaretMoves
{
    using Time = std::chrono::steady_clock::time_point;

    Time textClick;           ///< a click into text
    Time otherClick;          ///< a click on anything else
    Time activatingClick;     ///< a click after the text that also brought the window to the front
    Time usedActivatingClick; ///< the last `activatingClick` after which the user has typed
    Time caretKey;            ///< a key that moves the cursor, or opens a search field
    Time fieldSwitch;         ///< a key that moves the cursor to another field, such as Tab
    Time underlinedLetter;    ///< Alt and a letter, which does the same unless it opens a menu
    Time tabSwitch;           ///< a key that opens another tab or the previous page
    Time pageSwitch;          ///< something that may have opened another page or file

    void noteUnderlinedLetter(Time moment)
    {
        fieldSwitch = std::max(fieldSwitch, underlinedLetter); // no menu has opened after the last one
        underlinedLetter = moment;
    }
    void noteMenu(Time opened)
    {
        if (opened - underlinedLetter < std::chrono::milliseconds(500))
            underlinedLetter = {};
    }

    /// When the cursor may last have been moved in this application.
    Time lastMoveIn(const Application& application) const;
};
