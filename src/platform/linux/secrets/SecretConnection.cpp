#include "platform/linux/secrets/SecretConnection.h"

#include "base/Log.h"

using namespace Qt::StringLiterals;

namespace {
thread_local QByteArray requestedName;

/// Replaces libsecret's own constructor, which connects to the name that all services share. Another name can only be
/// set in the environment, which every program that Quorin starts would inherit.
GObject* constructByName(GType type, guint count, GObjectConstructParam* properties)
{
    auto* const proxy = G_OBJECT_CLASS(g_type_class_peek(G_TYPE_DBUS_PROXY));
    GObject* const service = proxy->constructor(type, count, properties);
    g_object_set(service, "g-bus-type", G_BUS_TYPE_SESSION, "g-name", requestedName.constData(), "g-object-path",
                 "/org/freedesktop/secrets", "g-interface-name", "org.freedesktop.Secret.Service", nullptr);
    return service;
}

GType serviceType()
{
    static const GType type = g_type_register_static_simple(
        SECRET_TYPE_SERVICE, "QuorinSecretService", sizeof(SecretServiceClass),
        [](gpointer itsClass, gpointer) { G_OBJECT_CLASS(itsClass)->constructor = constructByName; },
        sizeof(SecretService), nullptr, GTypeFlags(0));
    return type;
}
} // namespace

SecretConnection::SecretConnection(const QString& name)
{
    // Use a separate context. Otherwise, the service's signals would change its objects on the main thread while this
    // thread is using them.
    g_main_context_push_thread_default(m_context);
    g_autoptr(GDBusConnection) bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
    if (!bus || name.isEmpty())
        return;
    g_dbus_connection_set_exit_on_close(bus, FALSE);
    requestedName = name.toUtf8();
    g_autoptr(GError) error = nullptr;
    m_service = secret_service_open_sync(serviceType(), nullptr, SECRET_SERVICE_NONE, nullptr, &error);
    if (!m_service) {
        m_status = failure(error);
        return;
    }
    // Opening a service also succeeds if it isn't on the bus.
    g_autofree const char* owner = g_dbus_proxy_get_name_owner(G_DBUS_PROXY(m_service));
    if (!owner)
        g_clear_object(&m_service);
}

SecretConnection::~SecretConnection()
{
    g_clear_object(&m_service);
    while (g_main_context_iteration(m_context, FALSE)) { // frees the subscriptions of the service's objects
    }
    g_main_context_pop_thread_default(m_context);
    g_main_context_unref(m_context);
}

Keyring::Status failure(const GError* error)
{
    const bool isBusError = error->domain == G_DBUS_ERROR;
    const bool nothingToStart =
        isBusError && (error->code == G_DBUS_ERROR_SERVICE_UNKNOWN || error->code == G_DBUS_ERROR_NAME_HAS_NO_OWNER);
    const bool startFailed =
        isBusError && error->code >= G_DBUS_ERROR_SPAWN_EXEC_FAILED && error->code <= G_DBUS_ERROR_SPAWN_NO_MEMORY;
    const bool isForbidden =
        isBusError && error->code == G_DBUS_ERROR_UNKNOWN_OBJECT; // users can turn off KDE's keyring
    if (nothingToStart || startFailed || isForbidden)
        return Keyring::Status::noService;
    logLine(u"The keyring's service reports: %1"_s.arg(QString::fromUtf8(error->message)));
    return Keyring::Status::unavailable;
}
