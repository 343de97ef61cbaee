#pragma once

#include "base/http/CertificateHashes.h"
#include "base/OneAtATime.h"
#include "config/KeychainManager.h"
#include "remote/PairedHost.h"

/// The one pairing of this machine with another, and its signing key: two secrets in the keyring.
class PairedHostStore : public QObject
{
    Q_OBJECT

public:
    enum class State { unread, locked, read };

    static PairedHostStore& shared();
    explicit PairedHostStore(KeychainManager& keychain);

    /// Reads the pairing unless that is done. A keyring that is locked now is read when it opens.
    Task<> ensureLoaded();
    State state() const { return m_state; }
    /// Nothing also while the pairing isn't read.
    const std::optional<PairedHost>& current() const { return m_host; }
    Task<Secret> privateKeyBase64();

    /// Replaces the earlier pairing whole, or returns false and leaves it.
    Task<bool> setPaired(PairedHost host, QString privateKeyBase64);
    /// Keeps what the paired machine showed, by which it is known after its certificate is renewed.
    Task<> noteCertificate(QUuid deviceId, CertificateHashes shown);
    /// False when the choice couldn't be saved; it then holds until the program ends.
    Task<bool> updateModel(QString model);
    /// False when the keyring kept the pairing.
    Task<bool> revoke();

Q_SIGNALS:
    /// The pairing, its model or the state.
    void remoteHostDidChange();

private:
    void announce(State state, std::optional<PairedHost> host);

    KeychainManager& m_keychain;
    OneAtATime m_turns;
    State m_state = State::unread;
    std::optional<PairedHost> m_host;
};
