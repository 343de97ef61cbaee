#include "platform/linux/Session.h"

#include "platform/linux/x11/X11Connection.h"

namespace {
/// Checks the environment first, because Xwayland doesn't identify itself before version 23.
bool isWayland()
{
    if (!qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY") || qgetenv("XDG_SESSION_TYPE") == "wayland")
        return true;
    X11Connection& server = X11Connection::shared();
    return server.isOpen() && server.hasExtension("XWAYLAND");
}
} // namespace

Session session()
{
    static const Session current = [] {
        if (!isWayland())
            return Session::x11;
        const QList<QByteArray> desktops = qgetenv("XDG_CURRENT_DESKTOP").split(':'); // as in "ubuntu:GNOME"
        if (desktops.contains("GNOME"))
            return Session::gnome;
        return desktops.contains("KDE") ? Session::plasma : Session::otherWayland;
    }();
    return current;
}
