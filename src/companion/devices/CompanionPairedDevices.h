#pragma once

#include "base/OneAtATime.h"
#include "companion/devices/PairedDevice.h"
#include "config/KeychainManager.h"

#include <QDeadlineTimer>
#include <QSet>

/// The devices that may call the server. The keyring has one secret for each, plus an index; after the first use,
/// they're cached in memory.
///
/// While the keyring can't be read, no device is known, and nothing is written: `upsert` returns false, and the calls
/// that read or revoke throw an Error. Each call tries the keyring again.
class CompanionPairedDevices : public QObject
{
    Q_OBJECT

public:
    static CompanionPairedDevices& shared();

    explicit CompanionPairedDevices(KeychainManager& keychain);

    /// The most recently paired device comes first.
    Task<QList<PairedDevice>> all();
    Task<std::optional<PairedDevice>> get(QUuid id);

    /// Returns a token whose stop is requested when the device is revoked.
    std::stop_token pairingOf(const QUuid& id) { return m_revocationStops[id].get_token(); }

    /// Replaces a device that has the same identifier. Returns true only if the device will still be known after a
    /// restart.
    Task<bool> upsert(PairedDevice device);

    /// Refuses the device from now on, and keeps trying until the keyring has saved that. Returns false if the device
    /// isn't known.
    Task<bool> revoke(QUuid id);
    Task<> revokeAll();
    /// Whether the keyring has refused to save a revocation. After a restart, that device would be paired again.
    bool hasRefusedRevocation() const { return m_hasRefusedRevocation; }

    /// Updates the device in memory, and saves the time in the background.
    void touchLastSeen(const QUuid& id, const QDateTime& at);

    /// Writes pending revocations and last-seen times.
    Task<> flush();

Q_SIGNALS:
    /// For last-seen times, this signal is sent at most every three seconds.
    void changed();

private:
    Task<bool> load();
    Task<> requireLoaded();
    Task<> forget(QList<QUuid> ids);
    Task<bool> saveIndex(QSet<QUuid> ids);
    Task<> saveRevocations();

    KeychainManager& m_keychain;
    OneAtATime m_turns; ///< only one call uses the keyring at a time
    bool m_isLoaded = false;
    QHash<QUuid, PairedDevice> m_cache;
    QSet<QUuid> m_index;                              ///< as stored, including devices whose own item is damaged
    QHash<QUuid, std::stop_source> m_revocationStops; ///< one for each device that has called since Quorin started
    QSet<QUuid> m_unsavedRevocations;
    bool m_hasRefusedRevocation = false;
    QSet<QUuid> m_unsavedLastSeen; ///< devices whose last-seen time hasn't been saved
    SingleShotTimer m_retryTimer;
    QDeadlineTimer m_nextTouchSignal;
};
