/*
 * Answers queries about keys and recent input from fields that the test sets, whichever
 * application or window is asked about. `lastMoveAround` and `lastInputIn` take in `lastMoveTime`
 * as well, so they never give an earlier time than `lastMoveIn`.
 */
#pragma once

#include "platform/KeyName.h"

/// A test presses and releases keys by emitting `changed`.
class ScriptedKeyWatcher : public KeyWatcher
{
public:
    QString holdKey = QStringLiteral("Control_R");
    bool canWatchKeys = true;
    TimePoint lastTypedTime;
    TimePoint lastMoveTime;
    TimePoint lastMoveElsewhereTime; ///< in the application's other windows, or outside all windows
    TimePoint lastInputTime;
    TextEnd textBeforeCursor;
    bool hasOpenMenu = false;

    bool isAvailable() const override { return canWatchKeys; }
    bool hasKey(const QString&) override { return true; }
    // Accepts any name, and `chordName` uses it from then on.
    bool setHoldKey(const QString& name) override
    {
        holdKey = name;
        return true;
    }
    QString chordName(Chord chord) const override { return defaultChordName(chord, holdKey); }
    TimePoint lastTyped() override { return lastTypedTime; }
    TimePoint lastMoveIn(const Application&) override { return lastMoveTime; }
    // The later time wins: a move at 5 s in the window and one at 3 s elsewhere give 5 s.
    TimePoint lastMoveAround(const Application&) override { return std::max(lastMoveTime, lastMoveElsewhereTime); }
    TimePoint lastInputIn(const Application&) override { return std::max(lastMoveTime, lastInputTime); }
    TextEnd textBefore(const Application&) override { return textBeforeCursor; }
    bool isKeyboardTaken(quint32) override { return hasOpenMenu; }
};
