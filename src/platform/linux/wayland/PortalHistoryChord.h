#pragma once

#include "platform/HistoryChord.h"
#include "platform/linux/wayland/DesktopShortcuts.h"

class PortalHistoryChord : public HistoryChord
{
public:
    explicit PortalHistoryChord(DesktopShortcuts& shortcuts) : m_shortcuts(shortcuts)
    {
        // Wait for the release. When an X11 program becomes active, GNOME tells it which keys are held, but not when a
        // shortcut's key is released, so that key would repeat in the clipboard history forever.
        connect(&shortcuts, &DesktopShortcuts::released, this, [this](KeyWatcher::Chord chord) {
            if (chord == KeyWatcher::Chord::showHistory)
                Q_EMIT pressed();
        });
    }

    bool claim() override { return !m_shortcuts.name(KeyWatcher::Chord::showHistory).isEmpty(); }

private:
    DesktopShortcuts& m_shortcuts;
};
