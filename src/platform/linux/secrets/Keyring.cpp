#include "platform/linux/secrets/Keyring.h"

#include "base/Log.h"

#include <atomic>
#include <libsecret/secret.h>
#include <mutex>
#include <thread>

using namespace Qt::StringLiterals;

namespace Keyring {
namespace {

const SecretSchema* schema()
{
    static const SecretSchema* const schema =
        secret_schema_new("com.quorin.Secret", SECRET_SCHEMA_NONE, "account", SECRET_SCHEMA_ATTRIBUTE_STRING, nullptr);
    return schema;
}

GHashTable* attributes(const QString& account)
{
    return secret_attributes_build(schema(), "account", account.toUtf8().constData(), nullptr);
}

Status failure(const GError* error)
{
    const bool isOfBus = error->domain == G_DBUS_ERROR;
    const bool noneToStart =
        isOfBus && (error->code == G_DBUS_ERROR_SERVICE_UNKNOWN || error->code == G_DBUS_ERROR_NAME_HAS_NO_OWNER);
    const bool startFailed =
        isOfBus && error->code >= G_DBUS_ERROR_SPAWN_EXEC_FAILED && error->code <= G_DBUS_ERROR_SPAWN_NO_MEMORY;
    if (noneToStart || startFailed)
        return Status::noService;
    logLine(u"The keyring's service says: %1"_s.arg(QString::fromUtf8(error->message)));
    return Status::unavailable;
}

/// Null when the bus refuses.
GVariant* askBus(GDBusConnection* bus, const char* method, GVariant* arguments)
{
    return g_dbus_connection_call_sync(bus, "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus",
                                       method, arguments, nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr, nullptr);
}

/// KDE's keyring starts only when it is called by its own name. False when it isn't there.
bool startWallet(GDBusConnection* bus)
{
    if (!qgetenv("XDG_CURRENT_DESKTOP").split(':').contains("KDE"))
        return false;
    for (const char* wallet : {"org.kde.kwalletd6", "org.kde.kwalletd5"}) {
        g_autoptr(GVariant) started = askBus(bus, "StartServiceByName", g_variant_new("(su)", wallet, 0U));
        // It takes the name by which others know it a moment later, unless its user has forbidden that.
        for (int attempt = 0; started && attempt < 40; ++attempt) {
            g_autoptr(GVariant) owner = askBus(bus, "GetNameOwner", g_variant_new("(s)", "org.freedesktop.secrets"));
            if (owner)
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
    }
    return false;
}

/// A connection for one call, so that a keyring that was restarted is never asked in a session it has forgotten.
class Connection
{
public:
    Connection()
    {
        // Without a context of its own, what the service announces would change its objects on the main thread while
        // this thread uses them.
        g_main_context_push_thread_default(m_context);
        g_autoptr(GDBusConnection) bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
        if (!bus)
            return;
        g_dbus_connection_set_exit_on_close(bus, FALSE);
        open();
        if (m_service || m_status != Status::noService)
            return;
        static const bool hasWallet = startWallet(bus);
        if (hasWallet)
            open();
    }

    ~Connection()
    {
        g_clear_object(&m_service);
        while (g_main_context_iteration(m_context, FALSE)) { // frees what the service's objects had subscribed to
        }
        g_main_context_pop_thread_default(m_context);
        g_main_context_unref(m_context);
    }

    Q_DISABLE_COPY_MOVE(Connection)

    SecretService* service() const { return m_service; }
    /// Why there is no service.
    Status status() const { return m_status; }

private:
    void open()
    {
        g_autoptr(GError) error = nullptr;
        m_service = secret_service_open_sync(SECRET_TYPE_SERVICE, nullptr, SECRET_SERVICE_NONE, nullptr, &error);
        if (!m_service) {
            m_status = failure(error);
            return;
        }
        // Where the bus knows of none, it opens all the same.
        g_autofree const char* owner = g_dbus_proxy_get_name_owner(G_DBUS_PROXY(m_service));
        if (!owner)
            g_clear_object(&m_service);
    }

    GMainContext* m_context = g_main_context_new();
    SecretService* m_service = nullptr;
    Status m_status = Status::noService;
};

/// Where new secrets go; null before the first.
SecretCollection* usualCollection(SecretService* service, GError** error)
{
    return secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, nullptr, error);
}

/// A keyring that has been locked since it was loaded doesn't even tell which secrets it holds.
Status whenNothingIsFound(SecretService* service)
{
    g_autoptr(GError) error = nullptr;
    g_autoptr(SecretCollection) keyring = usualCollection(service, &error);
    if (error)
        return failure(error);
    if (!keyring)
        return Status::noKeyring;
    return secret_collection_get_locked(keyring) ? Status::unavailable : Status::notFound;
}

} // namespace

Answer read(const QString& account)
{
    const Connection connection;
    if (!connection.service())
        return {connection.status()};

    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) wanted = attributes(account);
    // Without SECRET_SEARCH_UNLOCK, which would ask the user.
    g_autolist(SecretItem) items =
        secret_service_search_sync(connection.service(), schema(), wanted, SECRET_SEARCH_ALL, nullptr, &error);
    if (error)
        return {failure(error)};
    if (!items)
        return {whenNothingIsFound(connection.service())};

    SecretItem* newest = nullptr;
    for (GList* each = items; each; each = each->next) {
        auto* item = static_cast<SecretItem*>(each->data);
        if (!secret_item_get_locked(item) &&
            (!newest || secret_item_get_modified(item) > secret_item_get_modified(newest)))
            newest = item;
    }
    if (!newest || !secret_item_load_secret_sync(newest, nullptr, nullptr))
        return {Status::unavailable};

    g_autoptr(SecretValue) value = secret_item_get_secret(newest);
    gsize length = 0;
    const char* text = secret_value_get(value, &length);
    return {Status::done, QString::fromUtf8(text, qsizetype(length))};
}

Status write(const QString& account, const QString& value)
{
    // One after the other, and none after a refusal that it has waited for. Otherwise the user would be asked to open
    // or make a keyring for each secret, and questions at the same time can leave one unanswered for ever.
    static std::mutex oneAtATime;
    static std::atomic<int> refusals = 0;
    const int refusalsBefore = refusals;
    const std::lock_guard lock(oneAtATime);
    if (refusals != refusalsBefore)
        return Status::unavailable;

    const Connection connection;
    if (!connection.service())
        return connection.status();

    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) item = attributes(account);
    g_autoptr(SecretValue) secret = secret_value_new(value.toUtf8().constData(), -1, "text/plain");
    const QByteArray label = "Quorin: " + account.toUtf8();
    const bool stored = secret_service_store_sync(connection.service(), schema(), item, SECRET_COLLECTION_DEFAULT,
                                                  label.constData(), secret, nullptr, &error);
    if (stored)
        return Status::done;
    const Status status = error ? failure(error) : Status::unavailable;
    if (status == Status::unavailable)
        ++refusals;
    return status;
}

Status remove(const QString& account)
{
    const Connection connection;
    if (!connection.service())
        return connection.status();

    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) wanted = attributes(account);
    const bool removed = secret_service_clear_sync(connection.service(), schema(), wanted, nullptr, &error);
    return removed ? Status::done : error ? failure(error) : Status::notFound;
}

void unlock()
{
    const Connection connection;
    if (!connection.service())
        return;

    g_autoptr(GError) error = nullptr;
    g_autoptr(SecretCollection) keyring = usualCollection(connection.service(), &error);
    if (!keyring && !error)
        keyring = secret_collection_create_sync(connection.service(), "Default keyring", SECRET_COLLECTION_DEFAULT,
                                                SECRET_COLLECTION_CREATE_NONE, nullptr, &error);
    if (keyring) {
        g_autoptr(GList) locked = g_list_append(nullptr, keyring);
        secret_service_unlock_sync(connection.service(), locked, nullptr, nullptr, &error);
    }
    if (error)
        failure(error);
}

} // namespace Keyring
