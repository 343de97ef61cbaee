/*
 * Reads integer parameters and converts requests to and from JSON. toJson and fromJson must use
 * the same keys. Enum values are written under their raw names, so after a change to such a name,
 * older records can't be read.
 */
#include "actions/ActionRequest.h"

#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

std::optional<qint64> ActionRequest::integer(const QString& key) const
{
    bool isNumber = false;
    // A missing key gives an empty string, which fails to convert just like "2.5".
    const qint64 number = parameters.value(key).toLongLong(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

QJsonObject ActionRequest::toJson() const
{
    return {{u"id"_s, uuidText(id)},
            {u"provider"_s, rawValue(provider)},
            {u"actionType"_s, rawValue(actionType)},
            {u"parameters"_s, JsonReader::objectOf(parameters)},
            {u"reasoning"_s, reasoning},
            {u"createdAt"_s, ReferenceDate::seconds(createdAt)}};
}

ActionRequest ActionRequest::fromJson(const JsonReader& read)
{
    // The id and the time come from the record, not from the defaults, which would create new
    // ones.
    return {.id = read.id(u"id"),
            .provider = read.enumValue(u"provider", fromRawValue<ActionProviderType>),
            .actionType = read.enumValue(u"actionType", fromRawValue<ActionType>),
            .parameters = read.textsByName(u"parameters"),
            .reasoning = read.text(u"reasoning"),
            .createdAt = read.date(u"createdAt")};
}
