/*
 * Chooses the activity source for the current desktop session, and polls it to wait until no
 * modifier is held. Sources are created on first use and never deleted, so a reference stays valid
 * even after a later call returns another one.
 */
#include "platform/linux/activity/UserActivity.h"

#include "platform/KeyWatcher.h"
#include "platform/linux/activity/GnomeActivity.h"
#include "platform/linux/activity/GnomeInputClock.h"
#include "platform/linux/activity/InferredActivity.h"
#include "platform/linux/activity/PlasmaActivity.h"
#include "platform/linux/Session.h"
#include "platform/linux/x11/X11Keyboard.h"

UserActivity& UserActivity::shared()
{
    ShellWindows& windows = ShellWindows::shared();
    if (session() == Session::plasma) {
        static auto* const plasma = new PlasmaActivity(windows, X11Keyboard::shared());
        return *plasma;
    }
    // Created even while the shell's windows are unavailable. Each call checks them again, so
    // callers get the inferred source until then.
    static auto* const told = session() == Session::gnome ? new GnomeActivity(windows, X11Keyboard::shared()) : nullptr;
    if (told && windows.isAvailable())
        return *told;
    static auto* const inferred = new InferredActivity(std::make_unique<GnomeInputClock>());
    return *inferred;
}

Task<> UserActivity::modifiersReleased()
{
    const auto end = std::chrono::steady_clock::now() + 1s;
    while (mayHoldModifier() && !KeyWatcher::shared().isHoldKeyDown() && std::chrono::steady_clock::now() < end)
        co_await sleepFor(5ms);
}
