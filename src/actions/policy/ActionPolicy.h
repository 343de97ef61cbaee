#pragma once

#include "actions/ActionTerms.h"

#include <QDateTime>
#include <QJsonObject>
#include <QUuid>

/// The hours of the day in which a policy applies.
struct TimeWindow
{
    int startHour = 0;
    int endHour = 24; ///< exclusive; can be less than `startHour` if the window spans midnight
    bool weekdaysOnly = false;

    bool contains(const QDateTime& localTime) const;

    bool operator==(const TimeWindow&) const = default;
};

/// The user's or the organization's rule for one provider. If a scope is empty, it doesn't restrict anything.
struct ActionPolicy
{
    QUuid id = QUuid::createUuid();
    QString name = {};
    ActionProviderType provider = {};
    QList<ActionType> allowedActions = {}; ///< the actions that the policy applies to, even if it blocks them
    ApprovalMode approvalMode = ApprovalMode::confirm;
    QStringList scopeContacts = {};
    QStringList scopeDomains = {}; ///< for `mcp`, the names of servers
    std::optional<TimeWindow> scopeTimeWindow = {};
    QStringList blockedContentPatterns = {}; ///< regular expressions; requests that contain a match aren't allowed
    QStringList scopeMCPTools = {};
    bool isActive = true;
    QDateTime createdAt = QDateTime::currentDateTimeUtc();
    QDateTime updatedAt = createdAt;
    bool isEnterpriseLocked = false;
    int priority = 50; ///< lower numbers are checked first

    QJsonObject toJson() const;
    /// Throws a JsonError if a field is missing, has the wrong type, or contains an unknown name.
    static ActionPolicy fromJson(const QJsonObject& json);

    bool operator==(const ActionPolicy&) const = default;
};

/// All types, for a policy that applies to everything that its provider can do.
QList<ActionType> allActionTypes();

/// Splits a list that the user has typed. Trims the entries, and removes empty ones.
QStringList listEntries(const QString& text, QChar separator = u',');
