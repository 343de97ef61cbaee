#pragma once

#include "platform/HistoryChord.h"
#include "platform/linux/wayland/DesktopShortcuts.h"

class PortalHistoryChord : public HistoryChord
{
    Q_OBJECT

public:
    explicit PortalHistoryChord(DesktopShortcuts& shortcuts) : m_shortcuts(shortcuts)
    {
        connect(&shortcuts, &DesktopShortcuts::pressed, this, [this](KeyWatcher::Chord chord) {
            if (chord == KeyWatcher::Chord::showHistory)
                Q_EMIT pressed();
        });
    }

    bool claim() override { return !m_shortcuts.name(KeyWatcher::Chord::showHistory).isEmpty(); }

private:
    DesktopShortcuts& m_shortcuts;
};
