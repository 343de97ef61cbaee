#include "platform/linux/wayland/WaylandWorkspace.h"

#include "platform/KnownApplications.h"
#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/x11/X11Connection.h"

#include <algorithm>

namespace {
/// Stands for a Wayland application that the desktop doesn't name. Most programs paste with these keys, and terminals
/// only with these.
const Application unknownApplication{.pasteKeys = PasteKeys::shiftInsert, .window = ShellWindows::firstNonX11Number};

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
    if (const std::optional<Application> fromX11 = LinuxWorkspace::frontmostApplication())
        return fromX11;
    if (!m_windows.isAvailable())
        return unknownApplication;
    const std::optional<ShellWindows::Window> front = m_windows.front();
    return front && !front->isX11 ? std::optional(asApplication(*front)) : std::nullopt;
}

QList<Application> WaylandWorkspace::shownApplications()
{
    if (!m_windows.isAvailable())
        return LinuxWorkspace::shownApplications();
    QList<Application> fromX11 = LinuxWorkspace::shownApplications();
    QList<Application> applications;
    for (const ShellWindows::Window& window : m_windows.all()) {
        if (!window.isVisible)
            continue;
        if (!window.isX11) {
            applications.append(asApplication(window));
            continue;
        }
        // KWin and the X server list X11 windows in the same order.
        const auto same = std::ranges::find_if(
            fromX11, [&](const Application& each) { return window.x11Window == 0 || each.window == window.x11Window; });
        if (same != fromX11.end()) {
            applications.append(*same);
            fromX11.erase(same);
        }
    }
    return applications;
}

bool WaylandWorkspace::canActivate(const Application& application)
{
    return application != unknownApplication;
}

Task<bool> WaylandWorkspace::mayHaveLeft(Application application, std::chrono::steady_clock::time_point since)
{
    constexpr auto soon = 3s; // nobody switches to another window this fast
    if (application != unknownApplication || std::chrono::steady_clock::now() - since < soon)
        co_return false;
    // A busy desktop answers late. Until then, the user counts as typing.
    UserActivity& activity = UserActivity::shared();
    for (int attempt = 0; activity.lastTyped() > since; ++attempt) {
        if (attempt == 10 || activity.lastActivity().value_or(since) > since)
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

QRect WaylandWorkspace::geometry(const Application& application)
{
    const std::optional<ShellWindows::Window> window = m_windows.find(application.window);
    return window ? window->geometry : LinuxWorkspace::geometry(application);
}

bool WaylandWorkspace::isAlwaysOnTop(const Application& application)
{
    const std::optional<ShellWindows::Window> window = m_windows.find(application.window);
    return window ? window->isAlwaysOnTop : LinuxWorkspace::isAlwaysOnTop(application);
}

Task<bool> WaylandWorkspace::activate(Application application)
{
    // If the user is switching windows with the shell's list, that's over in a moment. A question from the shell must
    // not be interrupted.
    constexpr auto moment = 2s;
    const auto end = std::chrono::steady_clock::now() + moment;
    while (m_windows.isShellAsking() && std::chrono::steady_clock::now() < end)
        co_await happened(&m_windows, &ShellWindows::changed, moment);
    if (m_windows.isShellAsking())
        co_return false;
    // Wait for earlier requests: the shell may be slower than the X server, and the window that was requested last has
    // to end up in front.
    const OneAtATime::Turn turn = co_await m_activations.turn();
    if (application.window < ShellWindows::firstNonX11Number)
        co_return co_await LinuxWorkspace::activate(application);
    // An unknown window is activated automatically when Quorin's is closed.
    const bool isKnown = application != unknownApplication;
    // The shell and the X server don't report a change at the same time. Until they agree, one of them may still mean
    // the previous window.
    for (int attempt = 0; attempt < 100; ++attempt) {
        if (isKnown && !co_await m_windows.activate(application.window))
            co_return false;
        if (frontmostApplication().value_or(Application()).window == application.window)
            co_return true;
        co_await sleepFor(5ms);
    }
    co_return isKnown;
}

Task<bool> WaylandWorkspace::raise(quint32 window)
{
    const bool isRaised = co_await LinuxWorkspace::raise(window);
    // GNOME notifies its user that a window without the keyboard focus "is ready", even if it's in plain sight.
    constexpr quint32 remove = 0;
    if (isRaised)
        m_server.notifyWindowManager(window, "_NET_WM_STATE", remove, m_server.atom("_NET_WM_STATE_DEMANDS_ATTENTION"));
    co_return isRaised;
}
