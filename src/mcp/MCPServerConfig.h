#pragma once

#include <chrono>
#include <optional>
#include <QDateTime>
#include <QJsonObject>
#include <QMap>
#include <QUuid>

enum class MCPTransportType { stdio, http };

QString displayName(MCPTransportType type);

/// A server that the user or the organisation has set up.
struct MCPServerConfig
{
    static constexpr qint64 defaultTimeoutSeconds = 30;

    QUuid id = QUuid::createUuid();
    QString name = {}; ///< by which the model, the policies and the manager know it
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

    /// Of one request: the default for less than a second, and no more than a timer can count.
    std::chrono::seconds timeLimit() const;

    /// Leaves out what is empty.
    QJsonObject toJson() const;
    /// Throws a JsonError when a required field is missing or any has the wrong type.
    static MCPServerConfig fromJson(const QJsonObject& json);

    bool operator==(const MCPServerConfig&) const = default;
};
