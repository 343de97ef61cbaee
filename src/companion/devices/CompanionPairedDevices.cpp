/*
 * Keeps the paired devices in the keyring, with a copy in memory that one successful `load` fills.
 * Pairing writes to the keyring first and changes memory only if that worked. Revoking does the
 * opposite: memory changes at once, and the identifier stays queued until the keyring has caught
 * up. `flush` works off the queued changes; it also runs when the keyring becomes available and
 * when the retry timer fires.
 */
#include "companion/devices/CompanionPairedDevices.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/text/UuidText.h"

using namespace Qt::StringLiterals;

namespace {
const QString indexKey = u"com.quorin.paired.index"_s;

QString itemKey(const QUuid& id)
{
    return u"com.quorin.paired."_s + uuidText(id);
}
} // namespace

CompanionPairedDevices& CompanionPairedDevices::shared()
{
    static auto* const instance = new CompanionPairedDevices(KeychainManager::shared());
    return *instance;
}

CompanionPairedDevices::CompanionPairedDevices(KeychainManager& keychain) : m_keychain(keychain)
{
    const auto retry = [this] { start(flush(), "saving the paired devices"); };
    connect(&keychain, &KeychainManager::becameAvailable, this, retry);
    m_retryTimer.callOnTimeout(this, retry);
}

Task<QList<PairedDevice>> CompanionPairedDevices::all()
{
    co_await requireLoaded();
    QList<PairedDevice> devices = m_cache.values();
    std::ranges::sort(devices, std::greater(), &PairedDevice::pairedAt);
    co_return devices;
}

Task<std::optional<PairedDevice>> CompanionPairedDevices::get(QUuid id)
{
    co_await requireLoaded();
    co_return m_cache.contains(id) ? std::optional(m_cache.value(id)) : std::nullopt;
}

Task<bool> CompanionPairedDevices::upsert(PairedDevice device)
{
    // Has to finish before the turn below is taken, because `load` waits for a turn of its own.
    if (!co_await load())
        co_return false;
    const auto turn = co_await m_turns.turn();
    // Save the index first: if saving the device then fails, the next load drops its identifier from the index.
    const bool isIndexed = m_index.contains(device.id) || co_await saveIndex(m_index + QSet{device.id});
    if (!isIndexed || !co_await m_keychain.save(itemKey(device.id), device.toJson())) {
        logLine(u"[Quorin] Failed to save paired device "_s + uuidText(device.id));
        co_return false;
    }
    // Without this, the next flush would carry out an earlier revocation and delete the item that
    // was just saved.
    m_unsavedRevocations.remove(device.id);
    m_cache.insert(device.id, device);
    Q_EMIT changed();
    co_return true;
}

Task<bool> CompanionPairedDevices::revoke(QUuid id)
{
    co_await requireLoaded();
    if (!m_cache.contains(id))
        co_return false;
    co_await forget({id});
    co_return true;
}

Task<> CompanionPairedDevices::revokeAll()
{
    co_await requireLoaded();
    // Uses the index instead of the cache, so that devices whose item is damaged are deleted too.
    co_await forget(m_index.values());
}

void CompanionPairedDevices::touchLastSeen(const QUuid& id, const QDateTime& at)
{
    const auto device = m_cache.find(id);
    if (device == m_cache.end())
        return logLine(u"[Quorin] touchLastSeen: cache MISS for "_s + uuidText(id));
    device->lastSeenAt = at;
    m_unsavedLastSeen.insert(id);
    start(flush(), "saving when a device was seen");
    // The timer starts out expired, so the first call signals at once. Calls one and two seconds
    // later are saved without a signal, and one after four seconds signals again.
    if (m_nextTouchSignal.hasExpired()) {
        m_nextTouchSignal.setRemainingTime(3s);
        Q_EMIT changed();
    }
}

Task<> CompanionPairedDevices::flush()
{
    const auto turn = co_await m_turns.turn();
    co_await saveRevocations();
    // Empties the set before the first save, so that a device seen during a save is queued for the
    // next flush. Revoked devices are skipped, or their deleted items would be written again.
    for (const QUuid& id : std::exchange(m_unsavedLastSeen, {})) {
        if (m_cache.contains(id) && !co_await m_keychain.save(itemKey(id), m_cache.value(id).toJson()))
            m_unsavedLastSeen.insert(id);
    }
}

Task<bool> CompanionPairedDevices::load()
{
    if (m_isLoaded)
        co_return true;
    const auto turn = co_await m_turns.turn();
    // Another call may have loaded the devices while this one waited for its turn.
    if (m_isLoaded)
        co_return true;
    const Secret index = co_await m_keychain.retrieve(indexKey);
    if (index.status == Secret::Status::unavailable)
        co_return false;
    // Collected in local variables, so that a keyring that becomes unavailable halfway leaves the
    // members untouched and the next call starts over.
    QHash<QUuid, PairedDevice> devices;
    QSet<QUuid> indexed;
    for (const QString& piece : index.value.split(u',')) {
        const std::optional<QUuid> id = exactUuid(piece);
        if (!id)
            continue;
        const Secret item = co_await m_keychain.retrieve(itemKey(*id));
        if (item.status == Secret::Status::unavailable)
            co_return false;
        // An item that exists but can't be parsed stays in the index without getting into the
        // cache. An identifier without an item is dropped.
        if (item.status == Secret::Status::found)
            indexed.insert(*id);
        if (const std::optional<PairedDevice> device = PairedDevice::fromJson(item.value))
            devices.insert(*id, *device);
    }
    m_cache = devices;
    m_index = indexed;
    m_isLoaded = true;
    co_return true;
}

Task<> CompanionPairedDevices::requireLoaded()
{
    if (!co_await load())
        throw Error(qtTrId("companion.error.devicesUnreadable"));
}

Task<> CompanionPairedDevices::forget(QList<QUuid> ids)
{
    for (const QUuid& id : ids) {
        m_cache.remove(id);
        // `take` also removes the source, so that a device that is paired again gets a new one
        // that isn't stopped yet.
        m_revocationStops.take(id).request_stop();
        m_unsavedRevocations.insert(id);
    }
    Q_EMIT changed();
    co_await flush();
}

Task<bool> CompanionPairedDevices::saveIndex(QSet<QUuid> ids)
{
    QStringList texts;
    for (const QUuid& id : ids)
        texts.append(uuidText(id));
    if (!co_await m_keychain.save(indexKey, texts.join(u',')))
        co_return false;
    // Changes only after a successful save, so that it matches what is stored.
    m_index = ids;
    co_return true;
}

Task<> CompanionPairedDevices::saveRevocations()
{
    bool hasFailed = false;
    // Loops over a copy, because the set changes in the loop and can also change while the loop is
    // suspended.
    for (const QUuid& id : QSet(m_unsavedRevocations)) {
        // `remove` also returns false for an item that an earlier attempt removed.
        const bool isRemoved = co_await m_keychain.remove(itemKey(id)) ||
                               (co_await m_keychain.retrieve(itemKey(id))).status == Secret::Status::notFound;
        // The item goes first: as long as it exists, the index still lists it. If only the index
        // fails, the identifier stays queued, and the next attempt finds the item already gone.
        if (isRemoved && co_await saveIndex(m_index - QSet{id}))
            m_unsavedRevocations.remove(id);
        else
            hasFailed = true;
    }
    if (hasFailed)
        m_retryTimer.start(10s);
    if (std::exchange(m_hasRefusedRevocation, hasFailed) != hasFailed)
        Q_EMIT changed();
}
