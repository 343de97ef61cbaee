#pragma once

#include <optional>
#include <QDateTime>
#include <QUuid>

/// A phone, computer, or editor that may call the server.
struct PairedDevice
{
    QUuid id;
    QString name;
    QString platform;
    QString publicKeyBase64;
    QDateTime pairedAt;
    std::optional<QDateTime> lastSeenAt;

    bool operator==(const PairedDevice&) const = default;

    /// The raw key that verifies the device's tokens. Empty if the text isn't strict base64 of an Ed25519 key.
    std::optional<QByteArray> publicKey() const;

    /// Whether the device is an editor extension that registered itself. The list of devices doesn't show editors.
    bool isEditor() const { return platform.toLower() == QLatin1String("vscode"); }

    QString toJson() const;
    static std::optional<PairedDevice> fromJson(const QString& text);
};
