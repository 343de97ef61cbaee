#pragma once

#include <optional>
#include <QJsonArray>
#include <QMap>
#include <QStringList>

/// An organization's rules. Each field is a key in its property list. If a key is missing, there's no such rule.
struct EnterpriseConfig
{
    /// True if there are rules that can't be read. Only models on this computer are allowed then.
    bool isUnreadable = false;

    /// Names such as "openai". Models on this computer are always allowed.
    std::optional<QStringList> allowedProviders;
    QString enforcedProvider;

    QStringList allowedMCPServers;
    QStringList blockedMCPServers;
    /// Servers and action policies that everybody gets and can't remove. They have the same format as in their stores.
    QJsonArray mcpServers;
    QJsonArray actionPolicies;

    /// Applications whose windows must not be read.
    QStringList screenContextBlockedApps;

    bool enforceSecretScanning = false;
    /// Additional secrets to look for: regular expressions by the name that the user sees.
    QMap<QString, QString> secretPatterns;

    /// Keeps a copy of every prompt to a cloud model, and of every decision about an action.
    bool cloudAuditLog = false;
};
