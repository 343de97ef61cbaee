#include "platform/linux/OpenCalls.h"

#include "base/Log.h"
#include "platform/linux/BusCall.h"

#include <algorithm>
#include <gio/gio.h>
#include <mutex>
#include <QFile>
#include <QHash>

using namespace Qt::StringLiterals;

/// Qt would answer the calls that it sees, and the bus closes the connection of a monitor that sends anything.
struct OpenCalls::Monitor
{
    /// Runs on the connection's own thread. Returns null if nobody else should handle the message.
    GDBusMessage* note(GDBusMessage* message);

    GDBusConnection* connection = nullptr;
    std::mutex mutex;                      ///< for the following
    QHash<quint32, QString> notifications; ///< which program has shown each of them
    QHash<QString, TimePoint> last;        ///< by the program's name on the bus
};

namespace {
constexpr const char* watchedMessages[] = {
    // `Activate` only brings the program to the front.
    "type='method_call',interface='org.freedesktop.Application',member='Open'",
    "type='method_call',interface='org.freedesktop.Application',member='ActivateAction'",
    "type='method_call',interface='org.gnome.Shell.SearchProvider2',member='ActivateResult'",
    "type='method_call',interface='org.kde.krunner1',member='Run'",
    // A click on its icon in the tray, or in the icon's menu.
    "type='method_call',interface='org.kde.StatusNotifierItem',member='Activate'",
    "type='method_call',interface='com.canonical.dbusmenu',member='Event',arg1='clicked'",
    // The number of a new notification, and the one that the user has chosen. Some desktops tell all programs about it.
    "type='method_return',sender='org.freedesktop.Notifications'",
    "type='signal',interface='org.freedesktop.Notifications',member='ActionInvoked'",
    // The portal doesn't say whose notification it was.
    "type='signal',interface='org.freedesktop.portal.Notification',member='ActionInvoked'",
    nullptr,
};

/// Describes the Flatpak that a process is in. Programs there use the bus through another process.
QByteArray flatpakOf(qint64 process)
{
    QFile file(u"/proc/%1/root/.flatpak-info"_s.arg(process));
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}
} // namespace

GDBusMessage* OpenCalls::Monitor::note(GDBusMessage* message)
{
    const std::scoped_lock lock(mutex);
    const QString receiver = QString::fromUtf8(g_dbus_message_get_destination(message));
    GVariant* const content = g_dbus_message_get_body(message);
    quint32 notification = 0;
    if (content && g_variant_n_children(content) > 0 &&
        g_variant_type_equal(g_variant_type_first(g_variant_get_type(content)), G_VARIANT_TYPE_UINT32))
        g_variant_get_child(content, 0, "u", &notification);
    switch (g_dbus_message_get_message_type(message)) {
    case G_DBUS_MESSAGE_TYPE_METHOD_RETURN:
        if (notification != 0)
            notifications[notification] = receiver;
        return message;
    case G_DBUS_MESSAGE_TYPE_SIGNAL:
        last[receiver.isEmpty() ? notifications.value(notification) : receiver] = std::chrono::steady_clock::now();
        return message;
    case G_DBUS_MESSAGE_TYPE_METHOD_CALL:
        last[receiver] = std::chrono::steady_clock::now();
        g_object_unref(message);
        return nullptr;
    default:
        return message;
    }
}

OpenCalls::OpenCalls() : m_monitor(std::make_unique<Monitor>())
{
    g_autoptr(GError) error = nullptr;
    g_autofree const char* address = g_dbus_address_get_for_bus_sync(G_BUS_TYPE_SESSION, nullptr, &error);
    if (address)
        m_monitor->connection =
            g_dbus_connection_new_for_address_sync(address,
                                                   GDBusConnectionFlags(G_DBUS_CONNECTION_FLAGS_AUTHENTICATION_CLIENT |
                                                                        G_DBUS_CONNECTION_FLAGS_MESSAGE_BUS_CONNECTION),
                                                   nullptr, nullptr, &error);
    if (m_monitor->connection) {
        g_dbus_connection_add_filter(
            m_monitor->connection,
            [](GDBusConnection*, GDBusMessage* message, gboolean isIncoming, gpointer monitor) {
                return isIncoming ? static_cast<Monitor*>(monitor)->note(message) : message;
            },
            m_monitor.get(), nullptr);
        g_autoptr(GVariant) answer = g_dbus_connection_call_sync(
            m_monitor->connection, "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus.Monitoring",
            "BecomeMonitor", g_variant_new("(^asu)", watchedMessages, 0), nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr,
            &error);
    }
    if (error)
        logLine(u"Links that are opened over D-Bus can't be noticed: "_s + QString::fromUtf8(error->message));
}

OpenCalls::~OpenCalls()
{
    if (!m_monitor->connection)
        return;
    g_dbus_connection_close_sync(m_monitor->connection, nullptr, nullptr); // ends the thread that uses the monitor
    g_object_unref(m_monitor->connection);
}

OpenCalls::TimePoint OpenCalls::lastOf(const Application& application) const
{
    const QByteArray flatpak = flatpakOf(application.processId);
    const auto belongs = [&](const QString& name) {
        if (name.isEmpty()) // a notification that may belong to any program, for example because it's older than Quorin
            return true;
        // The search may have a longer name, such as "org.gnome.Fractal.SearchProvider".
        if (!application.nativeIdentifier.isEmpty() &&
            (name + u'.').startsWith(application.nativeIdentifier + u'.', Qt::CaseInsensitive))
            return true;
        const qint64 process = askBus(u"GetConnectionUnixProcessID"_s, {name}).toLongLong();
        return process != 0 &&
               (process == application.processId || (!flatpak.isEmpty() && flatpakOf(process) == flatpak));
    };
    const std::scoped_lock lock(m_monitor->mutex);
    TimePoint last;
    for (const auto& [name, time] : m_monitor->last.asKeyValueRange()) {
        if (belongs(name))
            last = std::max(last, time);
    }
    return last;
}
