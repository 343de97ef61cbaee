#pragma once

#include "actions/ActionTerms.h"

#include <QDateTime>
#include <QJsonObject>
#include <QUuid>

/// The hours of the day at which a policy applies.
struct TimeWindow
{
    int startHour = 0;
    int endHour = 24; ///< not included; before `startHour` for a window across midnight
    bool weekdaysOnly = false;

    bool contains(const QDateTime& localTime) const;

    bool operator==(const TimeWindow&) const = default;
};

/// A rule of the user or the organisation for one provider. An empty scope restricts nothing.
struct ActionPolicy
{
    QUuid id = QUuid::createUuid();
    QString name = {};
    ActionProviderType provider = {};
    QList<ActionType> allowedActions = {}; ///< the actions that it covers, also when it blocks them
    ApprovalMode approvalMode = ApprovalMode::confirm;
    QStringList scopeContacts = {};
    QStringList scopeDomains = {}; ///< for `mcp`: the names of servers
    std::optional<TimeWindow> scopeTimeWindow = {};
    QStringList blockedContentPatterns = {}; ///< regular expressions; it allows no request whose values hold one
    QStringList scopeMCPTools = {};
    bool isActive = true;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;
    bool isEnterpriseLocked = false;
    int priority = 50; ///< the lower number is tried first

    QJsonObject toJson() const;
    /// Throws a JsonError when a field is missing, is mistyped or holds a name that this version doesn't know.
    static ActionPolicy fromJson(const QJsonObject& json);

    bool operator==(const ActionPolicy&) const = default;
};

/// For a policy that covers whatever its provider can do.
QList<ActionType> allActionTypes();

/// The entries of a policy's list as the user types it: trimmed, and without empty ones.
QStringList listEntries(const QString& text, QChar separator = u',');
