#pragma once

#include "companion/pairing/CompanionConnectionMode.h"
#include "companion/pairing/PairedHostPairingPayload.h"

#include <chrono>
#include <QDateTime>

/// One pairing code: where a device connects, whom it must find there, and the token that admits it once.
struct CompanionPairingSession
{
    QString token;
    QString host;
    quint16 port = 0;
    CompanionConnectionMode mode = CompanionConnectionMode::lan;
    QString certFingerprint; ///< both without the prefix that they have in a code
    QString macPubkeyFingerprint;
    QDateTime createdAt;
    std::chrono::seconds ttl = {};

    /// A fingerprint as devices are told it.
    static QString withPrefix(const QString& fingerprint) { return QStringLiteral("sha256:") + fingerprint; }
    static QString withoutPrefix(const QString& fingerprint);

    /// The JSON text that the QR code holds.
    QByteArray qrPayload() const;
    /// The other end of `qrPayload`; nothing for a text that is no code.
    static std::optional<PairedHostPairingPayload> readPayload(const QByteArray& text);
};
