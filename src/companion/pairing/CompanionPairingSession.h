#pragma once

#include "companion/pairing/CompanionConnectionMode.h"
#include "companion/pairing/PairedHostPairingPayload.h"

#include <chrono>
#include <QDateTime>

/// A pairing code: where to connect, how to recognize the server, and a token that can be used once.
struct CompanionPairingSession
{
    QString token;
    QString host;
    quint16 port = 0;
    CompanionConnectionMode mode = CompanionConnectionMode::lan;
    QString certFingerprint; ///< both fingerprints are without the "sha256:" that they have in the QR code
    QString macPubkeyFingerprint;
    QDateTime createdAt;
    std::chrono::seconds ttl = {};

    /// Formats a fingerprint the way devices expect it.
    static QString withPrefix(const QString& fingerprint) { return QStringLiteral("sha256:") + fingerprint; }
    static QString withoutPrefix(const QString& fingerprint);

    /// The JSON text in the QR code.
    QByteArray qrPayload() const;
    /// Reads what `qrPayload` writes. Returns nothing if the text isn't a pairing code.
    static std::optional<PairedHostPairingPayload> readPayload(const QByteArray& text);
};
