#pragma once

#include <optional>
#include <QJsonArray>
#include <QMap>
#include <QStringList>

/// What an organisation rules. Each field is a key of its property list; absent ones rule nothing.
struct EnterpriseConfig
{
    /// There are rules, but nobody can read them: what they forbid is unknown.
    bool isUnreadable = false;

    /// Names such as "openai". Models on this machine are always allowed.
    std::optional<QStringList> allowedProviders;
    QString enforcedProvider;

    QStringList allowedMCPServers;
    QStringList blockedMCPServers;
    /// Servers and action policies that everybody gets and can't remove, as the records that their stores keep.
    QJsonArray mcpServers;
    QJsonArray actionPolicies;

    /// Applications whose windows are never read.
    QStringList screenContextBlockedApps;

    bool enforceSecretScanning = false;
    /// What else counts as a secret: regular expressions by the name that the user is shown.
    QMap<QString, QString> secretPatterns;

    /// Keeps a copy of every prompt to a cloud model and of every action's decision.
    bool cloudAuditLog = false;
};
