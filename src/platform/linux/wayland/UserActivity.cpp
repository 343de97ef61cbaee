#include "platform/linux/wayland/UserActivity.h"

#include "platform/linux/Session.h"
#include "platform/linux/wayland/GnomeActivity.h"
#include "platform/linux/wayland/GnomeInputClock.h"
#include "platform/linux/wayland/InferredActivity.h"
#include "platform/linux/wayland/WaylandInputClock.h"

UserActivity& UserActivity::shared()
{
    const bool isGnome = session() == Session::gnome;
    ShellWindows& windows = ShellWindows::shared();
    static auto* const told = isGnome ? new GnomeActivity(windows) : nullptr;
    if (told && windows.isAvailable())
        return *told;
    static auto* const inferred = new InferredActivity(isGnome ? std::unique_ptr<InputClock>(new GnomeInputClock)
                                                               : std::make_unique<WaylandInputClock>());
    return *inferred;
}

Task<> UserActivity::modifiersLeft()
{
    const auto end = std::chrono::steady_clock::now() + 1s;
    while (mayHoldModifier() && std::chrono::steady_clock::now() < end)
        co_await sleepFor(5ms);
}
