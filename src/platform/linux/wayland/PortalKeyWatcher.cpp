#include "platform/linux/wayland/PortalKeyWatcher.h"

#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/UserActivity.h"

#include <algorithm>

namespace {
HeldKeys heldKeys(KeyWatcher::Chord chord)
{
    using enum KeyWatcher::Chord;
    return {.hold = true, .shift = chord == dictate, .control = chord == typeCommand, .option = chord == rewrite};
}
} // namespace

PortalKeyWatcher::PortalKeyWatcher(DesktopShortcuts& shortcuts) : m_shortcuts(shortcuts)
{
    UserActivity::shared(); // it knows only what comes from now on
    connect(&shortcuts, &DesktopShortcuts::changed, this, &KeyWatcher::chordNamesChanged);
    connect(&shortcuts, &DesktopShortcuts::pressed, this, [this](Chord chord) {
        UserActivity::shared().beginOwn(1s); // its modifiers went down before
        if (chord != Chord::showHistory)
            Q_EMIT changed(heldKeys(chord));
    });
    connect(&shortcuts, &DesktopShortcuts::released, this, [this](Chord chord) {
        UserActivity::shared().endOwn(300ms); // and go up behind the first key
        if (chord != Chord::showHistory)
            Q_EMIT changed({});
    });
}

std::chrono::steady_clock::time_point PortalKeyWatcher::lastTyped()
{
    return UserActivity::shared().lastTyped();
}

std::chrono::steady_clock::time_point PortalKeyWatcher::lastTurned(const Application& application)
{
    return std::max(lastTyped(), lastPlacedCaret(application));
}

std::chrono::steady_clock::time_point PortalKeyWatcher::lastPlacedCaret(const Application& application)
{
    return ShellWindows::shared().lastPointed(application.window);
}
