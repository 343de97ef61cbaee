#pragma once

#include "platform/HistoryChord.h"
#include "platform/linux/wayland/DesktopShortcuts.h"

class PortalHistoryChord : public HistoryChord
{
    Q_OBJECT

public:
    explicit PortalHistoryChord(DesktopShortcuts& shortcuts) : m_shortcuts(shortcuts)
    {
        // GNOME tells an X11 program that comes to the front which keys are held, but not when one of its shortcuts
        // goes up: that key would write into the history for ever.
        connect(&shortcuts, &DesktopShortcuts::released, this, [this](KeyWatcher::Chord chord) {
            if (chord == KeyWatcher::Chord::showHistory)
                Q_EMIT pressed();
        });
    }

    bool claim() override { return !m_shortcuts.name(KeyWatcher::Chord::showHistory).isEmpty(); }

private:
    DesktopShortcuts& m_shortcuts;
};
