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

/// Where new secrets go; null before the first.
SecretCollection* usualCollection(SecretService* service, GError** error)
{
    return secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, nullptr, error);
}

/// The usual one when it is locked, or all others that are.
GList* lockedCollections(SecretService* service)
{
    g_autoptr(SecretCollection) usual = usualCollection(service, nullptr);
    if (usual && secret_collection_get_locked(usual))
        return g_list_append(nullptr, g_steal_pointer(&usual));
    GList* locked = nullptr;
    if (secret_service_load_collections_sync(service, nullptr, nullptr)) {
        g_autolist(SecretCollection) all = secret_service_get_collections(service);
        for (GList* each = all; each; each = each->next) {
            if (secret_collection_get_locked(SECRET_COLLECTION(each->data)))
                locked = g_list_append(locked, g_object_ref(each->data));
        }
    }
    return locked;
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

// Questions come one after the other, and none after a refusal. Otherwise the user would be asked to open or make a
// keyring for each secret, and questions at the same time can leave one unanswered for ever.
std::mutex questions;
std::atomic<bool> isRefused = false;

struct Place
{
    /// `done` or `unavailable` also when it has none of the secrets that are asked for, but others of Quorin's.
    Status status = Status::noService;
    QString service = {};
    bool hasSecrets = false;
};

Place lookInto(const QString& name, const Home& home)
{
    const SecretConnection connection(name);
    if (!connection.service())
        return {connection.status(), name};
    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) any = secret_attributes_build(schema(), nullptr);
    g_autolist(SecretItem) items =
        secret_service_search_sync(connection.service(), schema(), any, SECRET_SEARCH_NONE, nullptr, &error);
    if (error)
        return {failure(error), name};

    Place place{whenNothingIsFound(connection.service()), name, items != nullptr};
    if (place.status == Status::unavailable)
        return place;
    bool isLocked = items && secret_item_get_locked(SECRET_ITEM(items->data));
    if (!items && home.hasSecrets && place.status == Status::notFound) {
        // They may be in another than the usual keyring.
        g_autolist(SecretCollection) locked = lockedCollections(connection.service());
        isLocked = locked != nullptr;
    }
    if (!isLocked && items)
        place.status = Status::done;
    else if (isLocked && isRefused)
        place.hasSecrets = true; // whose password nobody may know any more: the usual keyring takes the new ones
    else if (isLocked)
        place.status = Status::unavailable;
    return place;
}

/// Where this home's secrets are, or new ones go.
Place find(const Home& home)
{
    if (!home.hasSecrets)
        return lookInto(SecretServices::usual(), home);

    std::optional<Place> first;
    const bool isUninstalled = SecretServices::isUninstalled(home.service);
    if (!home.service.isEmpty() && !isUninstalled) {
        const bool isThere = SecretServices::isThere(home.service);
        if (!isThere && !home.service.startsWith("org.kde."_L1)) // whose names change with KDE's versions
            return {};
        first = isThere ? lookInto(home.service, home) : Place{};
        if (first->hasSecrets || first->status == Status::unavailable)
            return *first;
    }
    std::optional<Place> locked;
    for (const QString& service : SecretServices::all()) {
        const Place place = lookInto(service, home);
        if (place.hasSecrets)
            return place;
        if (place.status == Status::unavailable && home.service.isEmpty() && !locked)
            locked = place;
        if (!first)
            first = place;
    }
    if (isUninstalled) {
        const QString usual = SecretServices::usual();
        return usual.isEmpty() ? Place{Status::none} : lookInto(usual, {});
    }
    return locked ? *locked : first.value_or(Place{});
}

struct Values
{
    Status status = Status::unavailable;
    QStringList newestFirst = {};
};

/// Nothing when a secret can't be understood.
std::optional<Values> valuesIn(SecretService* service, const QString& account)
{
    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) wanted = attributes(account);
    // Without SECRET_SEARCH_UNLOCK, which would ask the user.
    g_autolist(SecretItem) items =
        secret_service_search_sync(service, schema(), wanted, SECRET_SEARCH_ALL, nullptr, &error);
    if (error)
        return Values{failure(error)};
    if (!items)
        return Values{Status::notFound};

    QList<SecretItem*> open;
    for (GList* each = items; each; each = each->next) {
        if (auto* item = SECRET_ITEM(each->data); !secret_item_get_locked(item))
            open.append(item);
    }
    std::ranges::sort(open, std::greater{}, secret_item_get_modified);
    Values values{!open.isEmpty() ? Status::done : isRefused ? Status::notFound : Status::unavailable};
    for (SecretItem* item : std::as_const(open)) {
        if (!secret_item_load_secret_sync(item, nullptr, nullptr))
            return {};
        g_autoptr(SecretValue) value = secret_item_get_secret(item);
        gsize length = 0;
        const char* text = secret_value_get(value, &length);
        if (length > 0) // KDE's keyring has an empty one where a session ended seconds after it was stored
            values.newestFirst.append(QString::fromUtf8(text, qsizetype(length)));
    }
    if (!open.isEmpty() && values.newestFirst.isEmpty())
        values.status = Status::notFound;
    return values;
}

/// In one session of a hundred KDE's keyring and libsecret don't agree on a key, and no secret passes between them.
/// Each connection is a session of its own.
constexpr int sessions = 4;

Values valuesOf(const QString& name, const QString& account)
{
    for (int session = 0; session < sessions; ++session) {
        const SecretConnection connection(name);
        if (!connection.service())
            return {connection.status()};
        if (const std::optional<Values> values = valuesIn(connection.service(), account))
            return *values;
    }
    return {};
}

/// False when nothing was unlocked.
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

/// False when the user refuses.
bool askForNewKeyring(const QString& name)
{
    const SecretConnection connection(name);
    if (!connection.service())
        return false;
    // The call that waits by itself never frees what it allocates for the question.
    std::optional<bool> isMade;
    const auto finish = [](GObject*, GAsyncResult* result, gpointer answer) {
        g_autoptr(GError) error = nullptr;
        g_autoptr(SecretCollection) made = secret_collection_create_finish(result, &error);
        if (error)
            failure(error);
        *static_cast<std::optional<bool>*>(answer) = made != nullptr;
    };
    secret_collection_create(connection.service(), "Default keyring", SECRET_COLLECTION_DEFAULT,
                             SECRET_COLLECTION_CREATE_NONE, nullptr, finish, &isMade);
    while (!isMade)
        g_main_context_iteration(g_main_context_get_thread_default(), TRUE);
    return *isMade;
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

/// Asks for passwords until the place is open or the user refuses.
Place open(const Home& home)
{
    constexpr int keyrings = 2; // the usual one, and then an old one beside it
    Place place = find(home);
    for (QStringList asked;
         place.status == Status::unavailable && !isRefused && asked.count(place.service) < keyrings;) {
        asked << place.service;
        isRefused = !askForPassword(place.service);
        place = find(home);
    }
    return place;
}

} // namespace

Answer read(const Home& home, const QString& account)
{
    const Place place = find(home);
    if (place.status == Status::none)
        return {place.status};
    const Values values = valuesOf(place.service, account);
    if (values.status == Status::done)
        return {Status::done, values.newestFirst.first(), place.service};
    if (values.status != Status::notFound)
        return {values.status};
    // That is certain only where the keyring was open all the time.
    for (const Place& each : {place, find(home)}) {
        if (each.status != Status::done)
            return {each.status};
    }
    return {Status::notFound};
}

QStringList readAll(const QString& account)
{
    QStringList values;
    for (const QString& service : SecretServices::all())
        values += valuesOf(service, account).newestFirst;
    return values;
}

Answer write(const Home& home, const QString& account, const QString& value)
{
    const std::lock_guard lock(questions);
    Place place = open(home);
    Status status = Status::unavailable;
    for (int session = 0; session < sessions; ++session) {
        if (place.service.isEmpty() || place.status == Status::unavailable || place.status == Status::noService)
            return {place.status};
        const bool asksForNewKeyring = place.status == Status::noKeyring;
        if (asksForNewKeyring && isRefused)
            return {Status::none};
        status = store(place.service, account, value);
        if (status != Status::unavailable)
            break;
        place = find(home);
        isRefused = isRefused || (asksForNewKeyring && place.status == Status::noKeyring);
    }
    return {status, value, place.service};
}

Status remove(const Home& home, const QString& account)
{
    const Place place = find(home);
    const SecretConnection connection(place.service);
    if (!connection.service())
        return place.status;

    g_autoptr(GError) error = nullptr;
    g_autoptr(GHashTable) wanted = attributes(account);
    const bool removed = secret_service_clear_sync(connection.service(), schema(), wanted, nullptr, &error);
    return removed ? Status::done : error ? failure(error) : Status::notFound;
}

bool unlock(const Home& home, Question question)
{
    const Status before = find(home).status;
    const std::lock_guard lock(questions);
    const bool isWanted = question == Question::wanted;
    isRefused = isRefused && !isWanted;
    const Place place = find(home);
    if (isWanted && place.status == Status::noKeyring) {
        isRefused = !askForNewKeyring(place.service);
        return !isRefused;
    }
    const bool wasOpen = place.status == before && place.status != Status::unavailable; // before another question, too
    if (!isWanted || !wasOpen)
        return open(home).status != Status::unavailable;
    return std::ranges::count_if(SecretServices::all(), askForPassword) > 0;
}

} // namespace Keyring
