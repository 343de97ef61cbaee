#pragma once

#include <QString>

/// A self-signed certificate and its RSA key, both as PEM. All calls block and may be made from any thread.
struct ServerCertificate
{
    QByteArray key;
    QByteArray certificate;

    /// For the loopback address, valid for two years, and with a new key unless one is given as PEM. Throws an Error.
    static ServerCertificate generate(const QByteArray& key = {});

    /// Whether both can be read and belong together.
    bool isSound() const;
    /// Whether less than a month is left.
    bool endsSoon() const;
    /// Both as PKCS#12. Throws an Error.
    QByteArray bundle(const QString& password) const;
    /// Whether the bundle opens and holds this certificate.
    bool isIn(const QByteArray& bundle, const QString& password) const;
};
