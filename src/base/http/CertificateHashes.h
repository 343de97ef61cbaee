#pragma once

#include <QByteArray>

/// SHA-256 of a certificate and of its public key, in lower-case hexadecimal digits.
struct CertificateHashes
{
    QByteArray certificate;
    QByteArray key; ///< stays when the certificate is renewed

    bool operator==(const CertificateHashes&) const = default;
};
