#include "platform/linux/x11/LinuxWorkspace.h"

#include "platform/KnownApplications.h"
#include "platform/linux/Processes.h"
#include "platform/linux/x11/X11Connection.h"
#include "platform/linux/x11/X11Screen.h"
#include "platform/linux/x11/X11Selection.h"

#include <QDeadlineTimer>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
constexpr quint32 allDesktops = 0xFFFFFFFF; // the desktop number of a window that shows up on all desktops
constexpr quint32 asPager = 2; // The source of a request. The window manager may refuse requests from other sources.
} // namespace

std::optional<Application> LinuxWorkspace::frontmostApplication()
{
    const quint32 window = m_server.activeWindow();
    if (window == XCB_NONE)
        return std::nullopt;
    return applicationOf(window);
}

QList<Application> LinuxWorkspace::shownApplications()
{
    constexpr quint32 normalState = 1; // not minimized
    const std::optional<quint32> current = desktop();
    QList<Application> applications;
    for (const quint32 window : m_server.numbers(m_server.root(), "_NET_CLIENT_LIST_STACKING")) { // bottommost first
        const auto type = m_server.number(window, "_NET_WM_WINDOW_TYPE");
        const quint32 place = m_server.number(window, "_NET_WM_DESKTOP").value_or(allDesktops);
        if (m_server.number(window, "WM_STATE") == normalState &&
            (!current || place == current || place == allDesktops) &&
            type != m_server.atom("_NET_WM_WINDOW_TYPE_DOCK") && type != m_server.atom("_NET_WM_WINDOW_TYPE_DESKTOP"))
            applications.prepend(applicationOf(window));
    }
    return applications;
}

Application LinuxWorkspace::applicationOf(quint32 window)
{
    // Two names, each followed by a zero: the window's own, and that of its class.
    const QByteArray names = m_server.bytes(window, "WM_CLASS");
    Application application = applicationOfClass(QString::fromUtf8(names.split('\0').value(1)));
    const quint32 process = X11Selection::processOf(window);
    // The desktop doesn't know every class: the program "psi-plus" calls itself "Psi+", and Python programs often keep
    // the class that their toolkit gives to all windows.
    if (application.kind == ApplicationKind::other) {
        for (const QString& file : {QFile::symLinkTarget(u"/proc/%1/exe"_s.arg(process)), scriptOf(process)}) {
            if (const Application program = applicationOfClass(QFileInfo(file).fileName());
                program.kind != ApplicationKind::other)
                application = program;
        }
    }
    // Programs in a sandbox only know their process ID inside it, which is often the same for all of them.
    application.processId = process ? process : m_server.number(window, "_NET_WM_PID").value_or(0);
    application.window = window;
    return application;
}

QString LinuxWorkspace::windowTitle(const Application& application)
{
    const QByteArray title = m_server.bytes(application.window, "_NET_WM_NAME");
    return QString::fromUtf8(title.isEmpty() ? m_server.bytes(application.window, "WM_NAME") : title);
}

QRect LinuxWorkspace::geometry(const Application& application)
{
    if (!m_server.isOpen())
        return {};
    xcb_connection_t* const server = m_server.get();
    const auto size = m_server.ask(xcb_get_geometry_reply, xcb_get_geometry(server, application.window));
    const auto corner = m_server.ask(xcb_translate_coordinates_reply,
                                     xcb_translate_coordinates(server, application.window, m_server.root(), 0, 0));
    if (!size || !corner)
        return {};
    return fromPixels({corner->dst_x, corner->dst_y, size->width, size->height});
}

bool LinuxWorkspace::isAlwaysOnTop(const Application& application)
{
    const QList<quint32> states = m_server.numbers(application.window, "_NET_WM_STATE");
    return !states.isEmpty() && states.contains(m_server.atom("_NET_WM_STATE_ABOVE"));
}

Task<bool> LinuxWorkspace::activate(Application application)
{
    if (!m_server.isOpen())
        co_return false;
    const int request = ++m_activationCount;
    quint32 front = m_server.activeWindow();
    for (int attempt = 0; attempt < 100; ++attempt) {
        // Ask again after a while, because the user may have switched to another desktop. Ask again immediately if a
        // window has closed and the keyboard went to another one. Don't ask again if another window was requested since
        // then, because this one would take the keyboard from it.
        const quint32 before = std::exchange(front, m_server.activeWindow());
        if (request == m_activationCount && (attempt % 20 == 0 || front != before))
            requestActivation(application.window);
        // A window that was just closed still counts as active for a moment.
        const auto attributes = m_server.ask(xcb_get_window_attributes_reply,
                                             xcb_get_window_attributes(m_server.get(), application.window));
        if (!attributes)
            co_return false;
        if (attributes->map_state == XCB_MAP_STATE_VIEWABLE && m_server.activeWindow() == application.window)
            co_return true;
        co_await sleepFor(5ms);
    }
    co_return false;
}

void LinuxWorkspace::showDesktop(quint32 number)
{
    if (number != allDesktops && number != desktop())
        m_server.notifyWindowManager(m_server.root(), "_NET_CURRENT_DESKTOP", number);
}

Task<bool> LinuxWorkspace::raise(quint32 window)
{
    if (!m_server.isOpen())
        co_return true; // without an X server, no other program can cover the window
    // Window managers ignore windows that they don't manage yet, and some (muffin) place a new window below the active
    // one until it's shown. Others (xfwm4, marco) don't raise a window that is covered.
    bool hasAsked = false;
    for (const QDeadlineTimer limit(1s); !limit.hasExpired();) {
        const auto attributes =
            m_server.ask(xcb_get_window_attributes_reply, xcb_get_window_attributes(m_server.get(), window));
        if (!attributes)
            break;
        if (hasAsked && !isCovered(window))
            co_return true;
        if (!hasAsked && attributes->map_state == XCB_MAP_STATE_VIEWABLE) {
            m_server.notifyWindowManager(window, "_NET_RESTACK_WINDOW", asPager);
            hasAsked = true;
        }
        co_await sleepFor(hasAsked ? 25ms : 5ms);
    }
    co_return false;
}

bool LinuxWorkspace::isCovered(quint32 window)
{
    // In a Wayland session, the position of the active window may be unknown.
    const std::optional<Application> front = frontmostApplication();
    if (front && geometry(*front).isEmpty())
        return true;
    const QRect own = geometry({.window = window});
    for (const Application& other : shownApplications()) {
        if (other.window == window)
            return false;
        if (geometry(other).intersects(own) && !isAlwaysOnTop(other))
            return true;
    }
    return true; // the window is on another desktop
}

void LinuxWorkspace::requestActivation(quint32 window)
{
    // Some window managers don't activate windows on other desktops.
    if (const auto place = m_server.number(window, "_NET_WM_DESKTOP"))
        showDesktop(*place);
    m_server.notifyWindowManager(window, "_NET_ACTIVE_WINDOW", asPager);
}
