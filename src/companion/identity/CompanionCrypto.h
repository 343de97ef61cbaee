#pragma once

#include "base/OneAtATime.h"

#include <QSslConfiguration>

/// The server's identity: a certificate that clients pin, and a host key that outlives certificates. Both are made on
/// first use, on a worker thread. If a file can't be read, an Error is thrown and the file stays as it is, because a
/// new identity would break every pairing.
class CompanionCrypto
{
public:
    static CompanionCrypto& shared();

    explicit CompanionCrypto(QString folder) : m_folder(std::move(folder)) {}

    /// Returns the TLS configuration with the certificate and its key.
    Task<QSslConfiguration> loadIdentity();

    /// Lowercase hexadecimal SHA-256 of the certificate's DER form, and of the raw public host key.
    Task<QString> certFingerprint();
    Task<QString> ed25519HostPubkeyFingerprint();

private:
    const QString m_folder;
    OneAtATime m_turns;
};
