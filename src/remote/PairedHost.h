#pragma once

#include <optional>
#include <QDateTime>
#include <QUrl>
#include <QUuid>

/// The other machine whose models this one may use.
struct PairedHost
{
    QUuid deviceId; ///< under which the other machine knows this one
    QString hostName;
    QString host;
    quint16 port = 0;
    QString certFingerprintSHA256; ///< both without "sha256:"
    QString macPubkeyFingerprintSHA256;
    QString mode;
    QDateTime pairedAt;
    QString model;         ///< empty until one is chosen
    QString certKeySHA256; ///< of the certificate's public key; empty until the first request after pairing

    bool operator==(const PairedHost&) const = default;

    /// Empty when `host` is neither a name nor an address.
    QUrl baseURL() const;

    QByteArray toJson() const;
    /// Nothing when a member is missing or of another type.
    static std::optional<PairedHost> fromJson(const QByteArray& text);
};
