#include "actions/audit/ActionAuditEntry.h"

#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"

using namespace Qt::StringLiterals;

namespace {
std::optional<QString> textOf(const QJsonValue& value)
{
    return value.isString() ? std::optional(value.toString()) : std::nullopt;
}
} // namespace

QString ActionAuditEntry::subject() const
{
    const ActionParameters& values = request.parameters;
    return values.value(u"to"_s, values.value(u"recipient"_s, values.value(u"title"_s)));
}

QString ActionAuditEntry::searchText() const
{
    const ActionParameters& values = request.parameters;
    return QStringList{subject(),
                       matchedPolicyName.value_or(QString()),
                       displayName(request.provider),
                       displayName(request.provider, request.actionType),
                       request.reasoning,
                       values.value(u"mcpServerName"_s),
                       values.value(u"mcpToolName"_s)}
        .join(u' ');
}

QString ActionAuditEntry::auditFileBlock() const
{
    const QDateTime local = timestamp.toLocalTime();
    QStringList lines{u"[%1] Action %2: %3"_s.arg(local.toOffsetFromUtc(local.offsetFromUtc()).toString(Qt::ISODate),
                                                  request.kind(), rawValue(decision))};
    if (matchedPolicyName)
        lines << u"Policy: "_s + *matchedPolicyName;
    lines << u"Reasoning: "_s + request.reasoning;
    for (const auto& [key, value] : request.parameters.asKeyValueRange())
        lines << u"Parameter %1: %2"_s.arg(key, value);
    if (errorMessage)
        lines << u"Error: "_s + *errorMessage;
    // Indented twice, so that no value can pass for a line or a block of its own.
    return lines.replaceInStrings(u"\n"_s, u"\n        "_s).join(u"\n    ");
}

QJsonObject ActionAuditEntry::toJson() const
{
    QJsonObject json{{u"id"_s, uuidText(id)},
                     {u"timestamp"_s, ReferenceDate::seconds(timestamp)},
                     {u"request"_s, request.toJson()},
                     {u"decision"_s, rawValue(decision)}};
    if (matchedPolicyId)
        json.insert(u"matchedPolicyId", uuidText(*matchedPolicyId));
    if (matchedPolicyName)
        json.insert(u"matchedPolicyName", *matchedPolicyName);
    if (errorMessage)
        json.insert(u"errorMessage", *errorMessage);
    return json;
}

std::optional<ActionAuditEntry> ActionAuditEntry::fromJson(const QJsonObject& json)
{
    const QUuid id = QUuid::fromString(json[u"id"].toString());
    const auto request = ActionRequest::fromJson(json[u"request"].toObject());
    const auto decision = fromRawValue<AuditDecision>(json[u"decision"].toString());
    if (id.isNull() || !request || !decision || !json[u"timestamp"].isDouble())
        return {};
    const QUuid policyId = QUuid::fromString(json[u"matchedPolicyId"].toString());
    return ActionAuditEntry{.id = id,
                            .timestamp = ReferenceDate::date(json[u"timestamp"].toDouble()),
                            .request = *request,
                            .matchedPolicyId = policyId.isNull() ? std::nullopt : std::optional(policyId),
                            .matchedPolicyName = textOf(json[u"matchedPolicyName"]),
                            .decision = *decision,
                            .errorMessage = textOf(json[u"errorMessage"])};
}
