#pragma once

#include <optional>
#include <QDateTime>
#include <QUuid>

/// A phone, machine or editor that may call the server.
struct PairedDevice
{
    QUuid id;
    QString name;
    QString platform;
    QString publicKeyBase64;
    QDateTime pairedAt;
    std::optional<QDateTime> lastSeenAt;

    bool operator==(const PairedDevice&) const = default;

    /// The raw key that verifies its tokens; nothing when the text isn't the strict base64 of an Ed25519 key.
    std::optional<QByteArray> publicKey() const;

    /// Whether it is an editor's extension that has registered itself. The user isn't shown those.
    bool isEditor() const { return platform.toLower() == QLatin1String("vscode"); }

    QString toJson() const;
    static std::optional<PairedDevice> fromJson(const QString& text);
};
