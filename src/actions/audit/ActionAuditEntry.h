#pragma once

#include "actions/ActionRequest.h"

/// What was decided about a request.
struct ActionAuditEntry
{
    QUuid id = QUuid::createUuid();
    QDateTime timestamp = QDateTime::currentDateTimeUtc();
    ActionRequest request = {};
    std::optional<QUuid> matchedPolicyId = {};
    std::optional<QString> matchedPolicyName = {};
    AuditDecision decision = AuditDecision::defaultDenied;
    std::optional<QString> errorMessage = {};

    /// What the request is about: a recipient, a title, or a sender. Empty if there's nothing like that.
    QString subject() const;
    /// The text that a search of the audit log looks through.
    QString searchText() const;
    /// The entry in the organization's audit file.
    QString auditFileBlock() const;

    QJsonObject toJson() const;
    /// Throws a JsonError in the same cases as `ActionRequest::fromJson`.
    static ActionAuditEntry fromJson(const QJsonObject& json);

    bool operator==(const ActionAuditEntry&) const = default;
};
