#pragma once

#include <optional>
#include <QDateTime>
#include <QUrl>
#include <QUuid>

/// The paired computer, whose models this one can use.
struct PairedHost
{
    QUuid deviceId; ///< identifies this computer to the other one
    QString hostName;
    QString host;
    quint16 port = 0;
    QString certFingerprintSHA256; ///< both fingerprints are without "sha256:"
    QString macPubkeyFingerprintSHA256;
    QString mode;
    QDateTime pairedAt;
    QString model;         ///< empty until the user has chosen one
    QString certKeySHA256; ///< of the certificate's public key; empty until the first request after pairing

    bool operator==(const PairedHost&) const = default;

    /// Empty if `host` is neither a name nor an address.
    QUrl baseURL() const;

    QByteArray toJson() const;
    /// Returns nothing if a member is missing or has the wrong type.
    static std::optional<PairedHost> fromJson(const QByteArray& text);
};
