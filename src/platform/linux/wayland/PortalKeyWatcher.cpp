#include "platform/linux/wayland/PortalKeyWatcher.h"

#include "platform/linux/wayland/ShellWindows.h"

namespace {
HeldKeys heldKeys(KeyWatcher::Chord chord)
{
    using enum KeyWatcher::Chord;
    return {.hold = true, .shift = chord == dictate, .control = chord == typeCommand, .alt = chord == rewrite};
}
} // namespace

PortalKeyWatcher::PortalKeyWatcher(DesktopShortcuts& shortcuts) : m_shortcuts(shortcuts)
{
    UserActivity::shared(); // create it now, because it only notices what happens from then on
    connect(&shortcuts, &DesktopShortcuts::changed, this, &KeyWatcher::chordNamesChanged);
    connect(&shortcuts, &DesktopShortcuts::pressed, this, [this](Chord chord) {
        UserActivity::shared().noteChord(true);
        if (chord != Chord::showHistory)
            Q_EMIT changed(heldKeys(chord));
    });
    connect(&shortcuts, &DesktopShortcuts::released, this, [this](Chord chord) {
        UserActivity::shared().noteChord(false);
        if (chord != Chord::showHistory)
            Q_EMIT changed({});
    });
    connect(&ShellWindows::shared(), &ShellWindows::clicked, this, [this] {
        if (isHoldKeyDown())
            Q_EMIT otherPressed();
    });
}

bool PortalKeyWatcher::isKeyboardTaken(quint32)
{
    return ShellWindows::shared().isShellAsking(); // also while the user looks for a program in GNOME's overview
}
