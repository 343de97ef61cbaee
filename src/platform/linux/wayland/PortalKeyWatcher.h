#pragma once

#include "platform/linux/RepeatedStarts.h"
#include "platform/linux/wayland/DesktopShortcuts.h"

/// Doesn't see any keys. It reports the desktop's shortcuts as if they were the keys of Quorin's chords.
class PortalKeyWatcher : public KeyWatcher
{
    Q_OBJECT

public:
    explicit PortalKeyWatcher(DesktopShortcuts& shortcuts);

    bool isAvailable() const override { return m_shortcuts.areBound(); }
    // There's no hold key here, so it can't be missing.
    bool hasKey(const QString&) override { return true; }
    bool setHoldKey(const QString&) override { return true; }
    bool hasHoldKey() const override { return false; }
    QString chordName(Chord chord) const override { return m_shortcuts.name(chord); }
    std::chrono::steady_clock::time_point lastTyped() override;
    std::chrono::steady_clock::time_point lastNavigated(const Application& application) override;
    std::chrono::steady_clock::time_point lastCaretMove(const Application& application) override;
    std::chrono::steady_clock::time_point lastActiveIn(const Application& application) override;
    std::chrono::steady_clock::time_point lastKey() override;
    bool isAfterWord(const Application& application) override;
    bool isBeforeWord(const Application& application) override;
    bool isMenuOpen(quint32 window) override;

private:
    DesktopShortcuts& m_shortcuts;
    RepeatedStarts m_repeatedStarts{*this};
};
