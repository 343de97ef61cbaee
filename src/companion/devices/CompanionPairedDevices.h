#pragma once

#include "base/OneAtATime.h"
#include "companion/devices/PairedDevice.h"
#include "config/KeychainManager.h"

#include <QDeadlineTimer>
#include <QSet>

/// The devices that may call the server: one secret each and an index, mirrored in memory from the first use on.
///
/// While the keyring can't be read nothing is known and nothing is written: `upsert` is false, and the calls that read
/// or revoke throw an Error. Each call asks the keyring again.
class CompanionPairedDevices : public QObject
{
    Q_OBJECT

public:
    static CompanionPairedDevices& shared();

    explicit CompanionPairedDevices(KeychainManager& keychain);

    /// The last to pair comes first.
    Task<QList<PairedDevice>> all();
    Task<std::optional<PairedDevice>> get(QUuid id);

    /// Is set when the device is revoked.
    std::stop_token pairingOf(const QUuid& id) { return m_pairings[id].get_token(); }

    /// Replaces a device with the same identifier. True only when the next start will find it.
    Task<bool> upsert(PairedDevice device);

    /// A revocation holds at once, and is repeated until the keyring has taken it. False for an unknown device.
    Task<bool> revoke(QUuid id);
    Task<> revokeAll();
    /// Whether the keyring has refused one so far: after a restart that device would be back.
    bool hasRefusedRevocation() const { return m_hasRefusedRevocation; }

    /// Returns at once.
    void touchLastSeen(const QUuid& id, const QDateTime& at);

    /// Writes the revocations and last-seen times that still wait.
    Task<> flush();

Q_SIGNALS:
    /// For last-seen times at most every three seconds.
    void changed();

private:
    Task<bool> load();
    Task<> requireLoaded();
    Task<> forget(QList<QUuid> ids);
    Task<bool> saveIndex(QSet<QUuid> ids);
    Task<> saveRevocations();

    KeychainManager& m_keychain;
    OneAtATime m_turns; ///< at the keyring
    bool m_isLoaded = false;
    QHash<QUuid, PairedDevice> m_cache;
    QSet<QUuid> m_index;                       ///< as stored; it also names devices whose item is damaged
    QHash<QUuid, std::stop_source> m_pairings; ///< of the devices that have called
    QSet<QUuid> m_unsavedRevocations;
    bool m_hasRefusedRevocation = false;
    QSet<QUuid> m_unsavedTimes;
    QTimer m_retry;
    QDeadlineTimer m_nextTouchSignal;
};
