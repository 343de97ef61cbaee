#pragma once

#include "platform/KeyName.h"

/// A test presses and releases keys by emitting `changed`.
class ScriptedKeyWatcher : public KeyWatcher
{
public:
    QString holdKey = QStringLiteral("Control_R");
    bool available = true;
    std::chrono::steady_clock::time_point typed;
    std::chrono::steady_clock::time_point turned;
    std::chrono::steady_clock::time_point placedCaret;
    std::chrono::steady_clock::time_point workedThere = std::chrono::steady_clock::time_point::max();
    std::chrono::steady_clock::time_point copied; ///< with a keystroke
    bool behindWord = false;
    bool beforeWord = false;
    bool menuOpen = false;

    bool isAvailable() const override { return available; }
    bool hasKey(const QString&) override { return true; }
    bool setHoldKey(const QString& name) override
    {
        holdKey = name;
        return true;
    }
    QString chordName(Chord chord) const override { return defaultChordName(chord, holdKey); }
    std::chrono::steady_clock::time_point lastTyped() override { return typed; }
    std::chrono::steady_clock::time_point lastNavigated(const Application&) override { return turned; }
    std::chrono::steady_clock::time_point lastCaretMove(const Application&) override { return placedCaret; }
    std::chrono::steady_clock::time_point lastActiveIn(const Application&) override { return workedThere; }
    std::chrono::steady_clock::time_point lastKey() override { return std::max(copied, typed); }
    bool isAfterWord(const Application&) override { return behindWord; }
    bool isBeforeWord(const Application&) override { return beforeWord; }
    bool isMenuOpen() override { return menuOpen; }
};
