#include "platform/linux/wayland/WaylandWorkspace.h"

#include "platform/KnownApplications.h"
#include "platform/linux/wayland/UserActivity.h"
#include "platform/linux/x11/X11Connection.h"

#include <algorithm>

namespace {
/// Which of them, nobody tells. Most programs paste by these keys, and terminals by no others.
const Application someApplication{.pasteKeys = PasteKeys::shiftInsert, .window = ShellWindows::noNumber};

Application asApplication(const ShellWindows::Window& window)
{
    Application application = applicationOfClass(window.className);
    application.processId = window.processId;
    application.window = window.id;
    return application;
}
} // namespace

std::optional<Application> WaylandWorkspace::frontmostApplication()
{
    // For whatever the X server can't see, some desktops name a window that nobody sees either, and others none.
    const std::optional<Application> ofX11 = LinuxWorkspace::frontmostApplication();
    if (ofX11 && m_server.numbers(m_server.root(), "_NET_CLIENT_LIST").contains(ofX11->window))
        return ofX11;
    if (!m_windows.isAvailable())
        return someApplication;
    const std::optional<ShellWindows::Window> front = m_windows.front();
    return front && !front->isX11 ? std::optional(asApplication(*front)) : std::nullopt;
}

QList<Application> WaylandWorkspace::shownApplications()
{
    if (!m_windows.isAvailable())
        return LinuxWorkspace::shownApplications();
    QList<Application> ofX11 = LinuxWorkspace::shownApplications();
    QList<Application> applications;
    for (const ShellWindows::Window& window : m_windows.all()) {
        if (!window.isShown)
            continue;
        if (!window.isX11) {
            applications.append(asApplication(window));
            continue;
        }
        // KWin and the X server tell of them in the same order.
        const auto same = std::ranges::find_if(
            ofX11, [&](const Application& each) { return window.x11 == 0 || each.window == window.x11; });
        if (same != ofX11.end()) {
            applications.append(*same);
            ofX11.erase(same);
        }
    }
    return applications;
}

Task<bool> WaylandWorkspace::mayBeLeft(Application application, std::chrono::steady_clock::time_point since)
{
    constexpr auto soon = 3s; // nobody turns away so quickly
    if (application != someApplication || std::chrono::steady_clock::now() - since < soon)
        co_return false;
    // A desktop that is busy answers late, and until then the user counts as typing.
    UserActivity& activity = UserActivity::shared();
    for (int attempt = 0; activity.lastTyped() > since; ++attempt) {
        if (attempt == 10 || activity.lastMoved().value_or(since) > since)
            co_return true;
        co_await sleepFor(100ms);
    }
    co_return false;
}

QString WaylandWorkspace::windowTitle(const Application& application)
{
    const std::optional<ShellWindows::Window> window = m_windows.find(application.window);
    return window ? window->title : LinuxWorkspace::windowTitle(application);
}

QRect WaylandWorkspace::place(const Application& application)
{
    const std::optional<ShellWindows::Window> window = m_windows.find(application.window);
    return window ? window->place : LinuxWorkspace::place(application);
}

bool WaylandWorkspace::isKeptOnTop(const Application& application)
{
    const std::optional<ShellWindows::Window> window = m_windows.find(application.window);
    return window ? window->isAbove : LinuxWorkspace::isKeptOnTop(application);
}

Task<bool> WaylandWorkspace::activate(Application application)
{
    // Whoever changes windows by the shell's list is done in a moment. A question of the shell's isn't taken away.
    constexpr auto moment = 2s;
    const auto end = std::chrono::steady_clock::now() + moment;
    while (m_windows.isShellAsking() && std::chrono::steady_clock::now() < end)
        co_await happened(&m_windows, &ShellWindows::changed, moment);
    if (m_windows.isShellAsking())
        co_return false;
    // The shell may take longer than the X server, and what is asked for last has to end up in front.
    const OneAtATime::Turn turn = co_await m_activations.turn();
    if (application.window < ShellWindows::noNumber)
        co_return co_await LinuxWorkspace::activate(application);
    if (application == someApplication)
        co_return frontmostApplication() == someApplication;
    if (!co_await m_windows.activate(application.window))
        co_return false;
    // The X server may hear of it later than Quorin, and would still name one of Quorin's windows.
    for (int attempt = 0; attempt < 60 && frontmostApplication() != application; ++attempt)
        co_await sleepFor(5ms);
    co_return true;
}

Task<bool> WaylandWorkspace::raise(quint32 window)
{
    const bool isRaised = co_await LinuxWorkspace::raise(window);
    // GNOME notifies its user that a window without the keyboard focus "is ready", even if it's in plain sight.
    constexpr quint32 remove = 0;
    if (isRaised)
        m_server.tellManager(window, "_NET_WM_STATE", remove, m_server.atom("_NET_WM_STATE_DEMANDS_ATTENTION"));
    co_return isRaised;
}
