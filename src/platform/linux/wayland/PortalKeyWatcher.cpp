#include "platform/linux/wayland/PortalKeyWatcher.h"

#include "platform/linux/activity/UserActivity.h"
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

KeyWatcher::TimePoint PortalKeyWatcher::lastTyped()
{
    return UserActivity::shared().lastTyped();
}

KeyWatcher::TimePoint PortalKeyWatcher::lastMoveIn(const Application& window)
{
    return UserActivity::shared().lastMoveIn(window);
}

KeyWatcher::TimePoint PortalKeyWatcher::lastMoveAround(const Application& application)
{
    return UserActivity::shared().lastMoveAround(application);
}

KeyWatcher::TimePoint PortalKeyWatcher::lastInputIn(const Application& window)
{
    return UserActivity::shared().lastInputIn(window);
}

TextEnd PortalKeyWatcher::textBefore(const Application& window)
{
    return UserActivity::shared().textBefore(window);
}

bool PortalKeyWatcher::isMenuOpen(quint32)
{
    return ShellWindows::shared().isShellAsking(); // also while the user looks for a program in GNOME's overview
}
