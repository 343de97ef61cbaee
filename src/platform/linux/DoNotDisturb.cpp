/*
 * Finds out whether the desktop silences notifications, with a table that pairs each desktop's
 * name with its own query. `isOn` goes through the table in order and stops at the first query
 * that says yes. If XDG_CURRENT_DESKTOP names no desktop from the table, it tries them all.
 */
#include "platform/linux/DoNotDisturb.h"

#include "base/process/Process.h"
#include "platform/linux/BusCall.h"

#include <algorithm>
#include <QDBusVariant>

using namespace Qt::StringLiterals;

namespace {
Task<bool> isInhibited()
{
    const QString server = u"org.freedesktop.Notifications"_s;
    const QVariant isInhibited = co_await propertyOnBus(QDBusConnection::sessionBus(), server,
                                                        u"/org/freedesktop/Notifications"_s, server, u"Inhibited"_s);
    // An invalid value isn't equal to true, so an empty answer counts as off.
    co_return isInhibited == QVariant(true);
}

Task<bool> isEnabledInXfconf()
{
    const QString server = u"org.xfce.Xfconf"_s;
    const QDBusMessage get = QDBusMessage::createMethodCall(server, u"/org/xfce/Xfconf"_s, server, u"GetProperty"_s);
    const QVariant isOn =
        co_await callOnBus(QDBusConnection::sessionBus(), get, {u"xfce4-notifyd"_s, u"/do-not-disturb"_s});
    // Unlike `propertyOnBus`, `callOnBus` leaves the value in its D-Bus variant, so it's unpacked
    // here.
    co_return isOn.value<QDBusVariant>().variant() == QVariant(true);
}

Task<bool> areBannersOff()
{
    const ProcessCommand command{u"gsettings"_s, {u"get"_s, u"org.gnome.desktop.notifications"_s, u"show-banners"_s}};
    // The meaning is reversed: hidden banners mean that the switch is on. The output ends with a
    // line break, hence `trimmed`. Empty output counts as off.
    co_return (co_await runProcess(command, {.limit = 10s})).output.trimmed() == "false";
}

struct Source
{
    QStringView desktop; ///< as in XDG_CURRENT_DESKTOP
    Task<bool> (*isOn)();
};

constexpr Source sources[] = {{u"KDE", isInhibited}, {u"XFCE", isEnabledInXfconf}, {u"GNOME", areBannersOff}};
} // namespace

Task<bool> DoNotDisturb::isOn()
{
    // Only ask the current desktop: a setting from another one stays stored, and would silence this one forever.
    const QStringList desktops = qEnvironmentVariable("XDG_CURRENT_DESKTOP").split(u':');
    // The variable may hold several names: "ubuntu:GNOME" matches the GNOME entry, so only
    // `areBannersOff` is asked.
    const auto isRunning = [&](const Source& source) { return desktops.contains(source.desktop, Qt::CaseInsensitive); };
    const bool isKnown = std::ranges::any_of(sources, isRunning);
    for (const Source& source : sources) {
        // Caught within the loop, so that a failed query doesn't keep the next ones from being
        // asked.
        try {
            if ((!isKnown || isRunning(source)) && co_await source.isOn())
                co_return true;
        } catch (const Error&) { // this desktop doesn't have the switch
        }
    }
    co_return false;
}
