#pragma once

#include "base/OneAtATime.h"

#include <QSslConfiguration>

/// The server's identity: a certificate that clients pin, and a host key that outlives certificates. Both are made on
/// first use, on a worker. A file that can't be read is an Error and stays as it is, since a new identity would cost
/// every pairing.
class CompanionCrypto
{
public:
    static CompanionCrypto& shared();

    explicit CompanionCrypto(QString folder) : m_folder(std::move(folder)) {}

    /// What a TLS server needs.
    Task<QSslConfiguration> loadIdentity();

    /// SHA-256 in lower-case hexadecimal digits: of the certificate's DER, and of the raw public host key.
    Task<QString> certFingerprint();
    Task<QString> ed25519HostPubkeyFingerprint();

private:
    const QString m_folder;
    OneAtATime m_turns;
};
