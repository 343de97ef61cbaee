#pragma once

#include <chrono>
#include <QDateTime>
#include <QJsonObject>
#include <QMap>
#include <QUuid>

enum class MCPTransportType { stdio, http };

QString displayName(MCPTransportType type);

/// A server that the user or the organization has added.
struct MCPServerConfig
{
    static constexpr qint64 defaultTimeoutSeconds = 30;

    QUuid id = QUuid::createUuid();
    QString name = {}; ///< what the model, the policies, and the manager call it
    MCPTransportType transportType = MCPTransportType::stdio;
    QString command = {};
    QStringList args = {};
    QMap<QString, QString> env = {};
    QString url = {};
    QMap<QString, QString> headers = {};
    bool isEnabled = true;
    qint64 timeoutSeconds = defaultTimeoutSeconds;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;
    bool isEnterpriseLocked = false;

    /// The limit for a single request. If it's less than a second, the default applies. Very high values are reduced to
    /// what a timer can handle.
    std::chrono::seconds timeLimit() const;

    /// Leaves out empty values.
    QJsonObject toJson() const;
    /// Throws a JsonError if a required field is missing, or any field has the wrong type.
    static MCPServerConfig fromJson(const QJsonObject& json);

    bool operator==(const MCPServerConfig&) const = default;
};
