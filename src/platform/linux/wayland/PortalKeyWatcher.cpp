#include "platform/linux/wayland/PortalKeyWatcher.h"

#include "platform/linux/wayland/ShellWindows.h"
#include "platform/linux/wayland/UserActivity.h"

#include <algorithm>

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
}

std::chrono::steady_clock::time_point PortalKeyWatcher::lastTyped()
{
    return UserActivity::shared().lastTyped();
}

std::chrono::steady_clock::time_point PortalKeyWatcher::lastNavigated(const Application& application)
{
    return std::max(UserActivity::shared().movesIn(application.window).pageSwitch,
                    m_repeatedStarts.lastOf(application));
}

std::chrono::steady_clock::time_point PortalKeyWatcher::lastCaretMove(const Application& application)
{
    CaretMoves moves = UserActivity::shared().movesIn(application.window);
    moves.otherClick = std::max(moves.otherClick, m_repeatedStarts.lastTabIn(application));
    return moves.lastMoveIn(application);
}

std::chrono::steady_clock::time_point PortalKeyWatcher::lastActiveIn(const Application& application)
{
    return UserActivity::shared().lastActiveIn(application);
}

std::chrono::steady_clock::time_point PortalKeyWatcher::lastKey()
{
    return UserActivity::shared().lastKey();
}

bool PortalKeyWatcher::isAfterWord(const Application& application)
{
    return UserActivity::shared().isAfterWord(application);
}

bool PortalKeyWatcher::isBeforeWord(const Application& application)
{
    return UserActivity::shared().isBeforeWord(application);
}

bool PortalKeyWatcher::isMenuOpen(quint32)
{
    return ShellWindows::shared().isShellAsking(); // also while the user looks for a program in GNOME's overview
}
