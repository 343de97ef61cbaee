#pragma once

#include "platform/KeyName.h"

/// A test presses and releases keys by emitting `changed`.
class ScriptedKeyWatcher : public KeyWatcher
{
public:
    QString holdKey = QStringLiteral("Control_R");
    bool canWatchKeys = true;
    std::chrono::steady_clock::time_point lastTypedTime;
    std::chrono::steady_clock::time_point lastNavigatedTime;
    std::chrono::steady_clock::time_point lastCaretMoveTime;
    std::chrono::steady_clock::time_point lastActiveTime = std::chrono::steady_clock::time_point::max();
    std::chrono::steady_clock::time_point lastScrolledTime;
    std::chrono::steady_clock::time_point lastCopyTime; ///< when the user last copied with a keyboard shortcut
    bool isCaretAfterWord = false;
    bool isCaretBeforeWord = false;
    bool hasOpenMenu = false;

    bool isAvailable() const override { return canWatchKeys; }
    bool hasKey(const QString&) override { return true; }
    bool setHoldKey(const QString& name) override
    {
        holdKey = name;
        return true;
    }
    QString chordName(Chord chord) const override { return defaultChordName(chord, holdKey); }
    std::chrono::steady_clock::time_point lastTyped() override { return lastTypedTime; }
    std::chrono::steady_clock::time_point lastNavigated(const Application&) override { return lastNavigatedTime; }
    std::chrono::steady_clock::time_point lastCaretMove(const Application&) override { return lastCaretMoveTime; }
    std::chrono::steady_clock::time_point lastActiveIn(const Application&) override { return lastActiveTime; }
    std::optional<std::chrono::steady_clock::time_point> lastScrolled() override { return lastScrolledTime; }
    std::chrono::steady_clock::time_point lastKey() override { return std::max(lastCopyTime, lastTypedTime); }
    bool isAfterWord(const Application&) override { return isCaretAfterWord; }
    bool isBeforeWord(const Application&) override { return isCaretBeforeWord; }
    bool isMenuOpen(quint32) override { return hasOpenMenu; }
};
