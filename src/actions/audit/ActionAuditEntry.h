#pragma once

#include "actions/ActionRequest.h"

/// What was decided about one request.
struct ActionAuditEntry
{
    QUuid id = QUuid::createUuid();
    QDateTime timestamp = QDateTime::currentDateTimeUtc();
    ActionRequest request = {};
    std::optional<QUuid> matchedPolicyId = {};
    std::optional<QString> matchedPolicyName = {};
    AuditDecision decision = AuditDecision::defaultDenied;
    std::optional<QString> errorMessage = {};

    /// Whom or what the request names: its recipient, its title, or whose mails it is about. Empty when it has none.
    QString subject() const;
    /// What a search of the audit log looks through.
    QString searchText() const;
    /// Its block in the organisation's audit file.
    QString auditFileBlock() const;

    QJsonObject toJson() const;
    /// Throws a JsonError like that of the request.
    static ActionAuditEntry fromJson(const QJsonObject& json);

    bool operator==(const ActionAuditEntry&) const = default;
};
