#include "platform/linux/OpenCalls.h"

#include "base/Log.h"

#include <gio/gio.h>
#include <mutex>
#include <QHash>

using namespace Qt::StringLiterals;

/// Qt would answer the calls that it sees, and the bus closes the connection of a monitor that sends anything.
struct OpenCalls::Monitor
{
    GDBusConnection* connection = nullptr;
    std::mutex mutex;               ///< for `last`, because another thread receives the calls
    QHash<QString, TimePoint> last; ///< by the bus name of the program
};

namespace {
/// `Activate` isn't among them, because it only brings the program to the front.
constexpr const char* calls[] = {
    "type='method_call',interface='org.freedesktop.Application',member='Open'",
    "type='method_call',interface='org.freedesktop.Application',member='ActivateAction'",
    "type='method_call',interface='org.gnome.Shell.SearchProvider2',member='ActivateResult'",
    "type='method_call',interface='org.kde.krunner1',member='Run'",
    nullptr,
};
} // namespace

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
        const auto note = [](GDBusConnection*, GDBusMessage* message, gboolean isIncoming, gpointer data) {
            if (!isIncoming || g_dbus_message_get_message_type(message) != G_DBUS_MESSAGE_TYPE_METHOD_CALL)
                return message;
            auto* const monitor = static_cast<Monitor*>(data);
            const std::scoped_lock lock(monitor->mutex);
            monitor->last[QString::fromUtf8(g_dbus_message_get_destination(message))] =
                std::chrono::steady_clock::now();
            g_object_unref(message);
            return static_cast<GDBusMessage*>(nullptr);
        };
        g_dbus_connection_add_filter(m_monitor->connection, note, m_monitor.get(), nullptr);
        g_autoptr(GVariant) answer = g_dbus_connection_call_sync(
            m_monitor->connection, "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus.Monitoring",
            "BecomeMonitor", g_variant_new("(^asu)", calls, 0), nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr, &error);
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
    const std::scoped_lock lock(m_monitor->mutex);
    TimePoint last;
    for (const auto& [name, time] : m_monitor->last.asKeyValueRange()) {
        // The search may have a name of its own, such as "org.gnome.Fractal.SearchProvider".
        if (!application.nativeIdentifier.isEmpty() &&
            (name + u'.').startsWith(application.nativeIdentifier + u'.', Qt::CaseInsensitive))
            last = std::max(last, time);
    }
    return last;
}
