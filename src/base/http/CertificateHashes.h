#pragma once

#include <QByteArray>

/// The SHA-256 of a certificate and of its public key, in lowercase hexadecimal.
struct CertificateHashes
{
    QByteArray certificate;
    QByteArray key; ///< usually stays the same when the certificate is renewed

    bool operator==(const CertificateHashes&) const = default;
};
