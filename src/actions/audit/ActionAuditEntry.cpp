/*
 * Turns an audit entry into the forms in which it's read: a subject, a text for searching, a block
 * for the audit file, and JSON. The search text includes the subject, so a change to the subject
 * also changes what a search finds. `toJson` and `fromJson` share their keys and must change
 * together, or stored entries can't be read back.
 */
#include "actions/audit/ActionAuditEntry.h"

#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

QString ActionAuditEntry::subject() const
{
    // For a tool call, the subject is "server/tool", or only the tool if the server's name is
    // missing.
    if (request.provider == ActionProviderType::mcp) {
        const QString server = request.parameters.value(u"mcpServerName"_s);
        const QString tool = request.parameters.value(u"mcpToolName"_s);
        return server.isEmpty() ? tool : server + u'/' + tool;
    }
    // The order matters, because the first parameter with a value wins: a request with both "to"
    // and "title" is listed by its recipient.
    for (const char* const key : {"to", "recipient", "title", "from", "sender"}) {
        if (const QString value = request.parameters.value(QLatin1String(key)); !value.isEmpty())
            return value;
    }
    return {};
}

QString ActionAuditEntry::searchText() const
{
    return QStringList{subject(), matchedPolicyName.value_or(QString()), displayName(request.provider),
                       displayName(request.provider, request.actionType), request.reasoning}
        .join(u' ');
}

QString ActionAuditEntry::auditFileBlock() const
{
    const QDateTime local = timestamp.toLocalTime();
    // Qt writes a local time without its offset. Converting it to a fixed offset adds one, such as
    // +02:00, so that the time stays unambiguous in the file.
    QStringList lines{u"[%1] Action %2: %3"_s.arg(local.toOffsetFromUtc(local.offsetFromUtc()).toString(Qt::ISODate),
                                                  request.kind(), rawValue(decision))};
    if (matchedPolicyName)
        lines << u"Policy: "_s + *matchedPolicyName;
    lines << u"Reasoning: "_s + request.reasoning;
    for (const auto& [key, value] : request.parameters.asKeyValueRange())
        lines << u"Parameter %1: %2"_s.arg(key, value);
    if (errorMessage)
        lines << u"Error: "_s + *errorMessage;
    // Indents every line of a value twice, so that a value can't contain a fake line or entry.
    return lines.replaceInStrings(u"\n"_s, u"\n        "_s).join(u"\n    ");
}

QJsonObject ActionAuditEntry::toJson() const
{
    QJsonObject json{{u"id"_s, uuidText(id)},
                     {u"timestamp"_s, ReferenceDate::seconds(timestamp)},
                     {u"request"_s, request.toJson()},
                     {u"decision"_s, rawValue(decision)}};
    // Optional values are left out instead of being written as null or empty.
    if (matchedPolicyId)
        json.insert(u"matchedPolicyId", uuidText(*matchedPolicyId));
    if (matchedPolicyName)
        json.insert(u"matchedPolicyName", *matchedPolicyName);
    if (errorMessage)
        json.insert(u"errorMessage", *errorMessage);
    return json;
}

ActionAuditEntry ActionAuditEntry::fromJson(const QJsonObject& json)
{
    const JsonReader read(json);
    // Only the fields that `toJson` may leave out are read with `ifPresent`.
    return {.id = read.id(u"id"),
            .timestamp = read.date(u"timestamp"),
            .request = ActionRequest::fromJson(read.object(u"request")),
            .matchedPolicyId = read.ifPresent(&JsonReader::id, u"matchedPolicyId"),
            .matchedPolicyName = read.ifPresent(&JsonReader::text, u"matchedPolicyName"),
            .decision = read.enumValue(u"decision", fromRawValue<AuditDecision>),
            .errorMessage = read.ifPresent(&JsonReader::text, u"errorMessage")};
}
