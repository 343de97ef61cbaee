#pragma once

#include <QString>

/// A self-signed certificate and its RSA key, both in PEM format. All calls block, and can be made from any thread.
struct ServerCertificate
{
    QByteArray key;
    QByteArray certificate;

    /// Makes a certificate for the loopback address, valid for two years. Makes a new key unless one is given in PEM
    /// format. Throws an Error.
    static ServerCertificate generate(const QByteArray& key = {});

    /// Whether the certificate and the key are readable and belong together.
    bool isUsablePair() const;
    /// Whether the certificate expires within a month.
    bool expiresSoon() const;
    /// The certificate and its key as a PKCS#12 bundle. Throws an Error.
    QByteArray bundle(const QString& password) const;
    /// Whether the bundle can be opened and contains this certificate.
    bool isIn(const QByteArray& bundle, const QString& password) const;
};
