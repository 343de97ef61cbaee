#pragma once

#include "base/http/CertificateHashes.h"
#include "base/OneAtATime.h"
#include "config/KeychainManager.h"
#include "remote/PairedHost.h"

/// The pairing with another computer (there's at most one), and the key that signs requests to that computer. Both are
/// kept in the keyring.
class PairedHostStore : public QObject
{
    Q_OBJECT

public:
    enum class State { unread, locked, read };

    static PairedHostStore& shared();
    explicit PairedHostStore(KeychainManager& keychain);

    /// Reads the pairing if necessary. If the keyring is locked, the pairing is read once it's unlocked.
    Task<> ensureLoaded();
    State state() const { return m_state; }
    /// Empty if there's no pairing, or if it hasn't been read yet.
    const std::optional<PairedHost>& current() const { return m_host; }
    Task<Secret> privateKeyBase64();

    /// Replaces the whole pairing, or returns false and keeps the earlier one.
    Task<bool> setPaired(PairedHost host, QString privateKeyBase64);
    /// Saves the certificate's hashes, so that the other computer is still recognized after it renews its certificate.
    Task<> updateCertificate(QUuid deviceId, CertificateHashes hashes);
    /// Returns false if the choice couldn't be saved. It then lasts only until Quorin quits.
    Task<bool> updateModel(QString model);
    /// Returns false if the pairing couldn't be removed from the keyring.
    Task<bool> revoke();

Q_SIGNALS:
    /// The pairing, its model, or `state` has changed.
    void remoteHostDidChange();

private:
    void setPairing(State state, std::optional<PairedHost> host);

    KeychainManager& m_keychain;
    OneAtATime m_turns;
    State m_state = State::unread;
    std::optional<PairedHost> m_host;
};
