#include "platform/linux/secrets/Keyring.h"

#include "platform/linux/secrets/SecretConnection.h"
#include "platform/linux/secrets/SecretServices.h"

#include <algorithm>
#include <mutex>
#include <optional>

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

/// The keyring for new secrets. Null until there's one.
SecretCollection* defaultCollection(SecretService* service, GError** error)
{
    return secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, nullptr, error);
}

/// The default keyring if it's locked. Otherwise, all other locked keyrings.
GList* lockedCollections(SecretService* service)
{
    g_autoptr(SecretCollection) preferred = defaultCollection(service, nullptr);
    if (preferred && secret_collection_get_locked(preferred))
        return g_list_append(nullptr, g_steal_pointer(&preferred));
    GList* lockedCollections = nullptr;
    if (secret_service_load_collections_sync(service, nullptr, nullptr)) {
        g_autolist(SecretCollection) all = secret_service_get_collections(service);
        for (GList* node = all; node; node = node->next) {
            if (secret_collection_get_locked(SECRET_COLLECTION(node->data)))
                lockedCollections = g_list_append(lockedCollections, g_object_ref(node->data));
        }
    }
    return lockedCollections;
}

// Ask one question at a time, and none after a refusal. Otherwise, the user would be asked to unlock or create a
// keyring for each secret, and if there are several questions at once, one may never be answered.
std::mutex questionMutex;
std::atomic<bool> hasUserRefused = false;

struct Lookup
{
    Status status = Status::noService; ///< if `notFound`, a secret that isn't in this service doesn't exist anywhere
    QString service = {};
    bool hasSecrets = false; ///< whether any of Quorin's secrets are in this service
};

/// `hasSecrets` means that there are secrets in some service.
Lookup lookInto(const QString& name, bool hasSecrets)
{
    const SecretConnection connection(name);
    if (!connection.service())
        return {connection.status(), name};
    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) any = secret_attributes_build(schema(), nullptr);
    g_autolist(SecretItem) items = // finds an unlocked one, if there is any
        secret_service_search_sync(connection.service(), schema(), any, SECRET_SEARCH_NONE, nullptr, &error);
    g_autoptr(SecretCollection) preferred = error ? nullptr : defaultCollection(connection.service(), &error);
    if (error)
        return {failure(error), name};
    // If the keyring has been locked since it was loaded, it doesn't even reveal which secrets it contains.
    if (preferred && secret_collection_get_locked(preferred))
        return {Status::unavailable, name, items != nullptr};
    if (items && !secret_item_get_locked(SECRET_ITEM(items->data)))
        return {Status::notFound, name, true};

    // The secrets may be in another keyring. If nobody remembers its password, new secrets go to the default keyring.
    g_autolist(SecretCollection) locked =
        items || (preferred && hasSecrets) ? lockedCollections(connection.service()) : nullptr;
    if (locked && !hasUserRefused)
        return {Status::unavailable, name, items != nullptr};
    return {preferred ? Status::notFound : Status::noKeyring, name, locked != nullptr};
}

/// Whether asking the user might make the keyring available.
bool canAskUser(const Lookup& lookup)
{
    return lookup.status == Status::unavailable || (lookup.status == Status::noKeyring && !lookup.service.isEmpty());
}

/// Finds the service that has the secrets, or the one that new secrets should go to.
Lookup find(const QString& home)
{
    if (home.isEmpty())
        return lookInto(SecretServices::preferred(), false);

    Lookup best;
    const bool isUninstalled = SecretServices::isUninstalled(home);
    if (!isUninstalled) {
        best = lookInto(home, true);
        const bool isRenamed = home.startsWith("org.kde."_L1); // different versions of KDE use different names
        if (best.hasSecrets || best.status == Status::unavailable || (best.status == Status::noService && !isRenamed))
            return best;
    }
    for (const QString& service : SecretServices::all()) {
        const Lookup lookup = lookInto(service, true);
        if (lookup.hasSecrets)
            return lookup;
    }
    if (isUninstalled)
        return SecretServices::preferred().isEmpty() ? Lookup{Status::noKeyring} : find({});
    return best;
}

struct Values
{
    Status status = Status::unavailable;
    QStringList newestFirst = {};
};

/// Returns nothing if a secret can't be decrypted.
std::optional<Values> valuesIn(SecretService* service, const QString& account)
{
    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) wanted = attributes(account);
    // Don't use SECRET_SEARCH_UNLOCK, because that would ask the user.
    g_autolist(SecretItem) items =
        secret_service_search_sync(service, schema(), wanted, SECRET_SEARCH_ALL, nullptr, &error);
    if (error)
        return Values{failure(error)};

    QList<SecretItem*> unlockedItems;
    for (GList* node = items; node; node = node->next) {
        if (auto* item = SECRET_ITEM(node->data); !secret_item_get_locked(item))
            unlockedItems.append(item);
    }
    std::ranges::sort(unlockedItems, std::greater{}, secret_item_get_modified);
    Values values;
    for (SecretItem* item : std::as_const(unlockedItems)) {
        if (!secret_item_load_secret_sync(item, nullptr, nullptr))
            return {};
        g_autoptr(SecretValue) value = secret_item_get_secret(item);
        gsize length = 0;
        const char* text = secret_value_get(value, &length);
        if (length > 0) // KDE's keyring returns an empty secret if the session ended right after saving it
            values.newestFirst.append(QString::fromUtf8(text, qsizetype(length)));
    }
    const bool isLocked = items && unlockedItems.isEmpty() && !hasUserRefused;
    values.status = !values.newestFirst.isEmpty() ? Status::done : isLocked ? Status::unavailable : Status::notFound;
    return values;
}

/// In one of a hundred sessions, KDE's keyring and libsecret don't agree on a key, and can't exchange any secrets. Each
/// connection is a new session, so try again with another one.
constexpr int maxSessions = 4;

Values valuesOf(const QString& name, const QString& account)
{
    for (int session = 0; session < maxSessions; ++session) {
        const SecretConnection connection(name);
        if (!connection.service())
            return {connection.status()};
        if (const std::optional<Values> values = valuesIn(connection.service(), account))
            return *values;
    }
    return {};
}

/// Asks for the passwords of locked keyrings. Returns false if none was unlocked.
bool askForPassword(const QString& name)
{
    const SecretConnection connection(name);
    if (!connection.service())
        return false;
    g_autolist(SecretCollection) locked = lockedCollections(connection.service());
    g_autoptr(GError) error = nullptr;
    const int unlocked =
        locked ? secret_service_unlock_sync(connection.service(), locked, nullptr, nullptr, &error) : 0;
    if (error)
        failure(error);
    return unlocked > 0;
}

/// Returns false if there's still no keyring.
bool askForNewKeyring(const QString& name)
{
    const SecretConnection connection(name);
    if (!connection.service())
        return false;
    // Don't use `secret_collection_create`, which does the same, but never returns if the user refuses on KDE.
    g_autoptr(GError) error = nullptr;
    g_autoptr(GVariant) answer =
        g_dbus_proxy_call_sync(G_DBUS_PROXY(connection.service()), "CreateCollection",
                               g_variant_new_parsed("({'org.freedesktop.Secret.Collection.Label': <%s>}, 'default')",
                                                    g_dgettext("libsecret", "Default keyring")),
                               G_DBUS_CALL_FLAGS_NONE, -1, nullptr, &error);
    if (answer) {
        const char* question = nullptr;
        g_variant_get(answer, "(&o&o)", nullptr, &question);
        g_autoptr(GVariant) made =
            secret_service_prompt_at_dbus_path_sync(connection.service(), question, nullptr, nullptr, &error);
    }
    if (error)
        failure(error);
    g_autoptr(SecretCollection) preferred = defaultCollection(connection.service(), nullptr);
    return preferred != nullptr;
}

Status store(const QString& name, const QString& account, const QString& value)
{
    const SecretConnection connection(name);
    if (!connection.service())
        return connection.status();
    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) item = attributes(account);
    g_autoptr(SecretValue) secret = secret_value_new(value.toUtf8().constData(), -1, "text/plain");
    const QByteArray label = "Quorin: " + account.toUtf8();
    const bool isStored = secret_service_store_sync(connection.service(), schema(), item, SECRET_COLLECTION_DEFAULT,
                                                    label.constData(), secret, nullptr, &error);
    return isStored ? Status::done : error ? failure(error) : Status::unavailable;
}

/// Asks for passwords or for a new keyring, until the keyring is unlocked or the user refuses.
Lookup open(const QString& home)
{
    constexpr int maxQuestions = 2; // for the default keyring, and perhaps an old one next to it
    Lookup lookup = find(home);
    for (QStringList askedServices;
         canAskUser(lookup) && !hasUserRefused && askedServices.count(lookup.service) < maxQuestions;) {
        askedServices << lookup.service;
        const auto ask = lookup.status == Status::noKeyring ? askForNewKeyring : askForPassword;
        hasUserRefused = !ask(lookup.service);
        lookup = find(home);
    }
    return lookup;
}

} // namespace

Answer read(const QString& home, const QString& account)
{
    const Lookup lookup = find(home);
    if (lookup.service.isEmpty())
        return {lookup.status};
    const Values values = valuesOf(lookup.service, account);
    if (values.status == Status::done)
        return {Status::done, values.newestFirst.first(), lookup.service};
    if (values.status != Status::notFound)
        return {values.status};
    // `notFound` is only certain if the keyring was unlocked the whole time.
    return {lookup.status == Status::notFound ? find(home).status : lookup.status};
}

QStringList readAll(const QString& account)
{
    QStringList values;
    for (const QString& service : SecretServices::all())
        values += valuesOf(service, account).newestFirst;
    return values;
}

Answer write(const QString& home, const QString& account, const QString& value)
{
    const std::lock_guard lock(questionMutex);
    for (int session = 0; session < maxSessions; ++session) {
        const Lookup lookup = open(home);
        if (lookup.status != Status::notFound)
            return {lookup.status};
        const Status status = store(lookup.service, account, value);
        if (status != Status::unavailable)
            return {status, value, lookup.service};
    }
    return {Status::unavailable};
}

Status remove(const QString& home, const QString& account)
{
    const Lookup lookup = find(home);
    const SecretConnection connection(lookup.service);
    if (!connection.service())
        return lookup.status;

    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) wanted = attributes(account);
    const bool removed = secret_service_clear_sync(connection.service(), schema(), wanted, nullptr, &error);
    return removed ? Status::done : error ? failure(error) : Status::notFound;
}

bool unlock(const QString& home)
{
    const std::lock_guard lock(questionMutex);
    return open(home).status != Status::unavailable;
}

bool unlockAll(const QString& home)
{
    const Status before = find(home).status;
    const std::lock_guard lock(questionMutex);
    hasUserRefused = false;
    const Lookup lookup = find(home);
    if (canAskUser(lookup) || lookup.status != before) // another question may have unlocked the keyring in the meantime
        return open(home).status != Status::unavailable;
    return std::ranges::count_if(SecretServices::all(), askForPassword) > 0;
}

bool hasRefused()
{
    return hasUserRefused;
}

} // namespace Keyring
