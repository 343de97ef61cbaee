#pragma once

#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/wayland/DesktopShortcuts.h"

/// Doesn't see any keys. It reports the desktop's shortcuts as if they were the keys of Quorin's chords.
class PortalKeyWatcher : public KeyWatcher
{
public:
    explicit PortalKeyWatcher(DesktopShortcuts& shortcuts);

    bool isAvailable() const override { return m_shortcuts.areBound(); }
    // There's no hold key here, so it can't be missing.
    bool hasKey(const QString&) override { return true; }
    bool setHoldKey(const QString&) override { return true; }
    bool hasHoldKey() const override { return false; }
    QString chordName(Chord chord) const override { return m_shortcuts.name(chord); }
    TimePoint lastTyped() override { return UserActivity::shared().lastTyped(); }
    TimePoint lastMoveIn(const Application& window) override { return UserActivity::shared().lastMoveIn(window); }
    TimePoint lastMoveAround(const Application& application) override
    {
        return UserActivity::shared().lastMoveAround(application);
    }
    TimePoint lastInputIn(const Application& window) override { return UserActivity::shared().lastInputIn(window); }
    TextEnd textBefore(const Application& window) override { return UserActivity::shared().textBefore(window); }
    bool isKeyboardTaken(quint32 window) override;

private:
    DesktopShortcuts& m_shortcuts;
};
