#include "actions/ActionRequest.h"

#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"

using namespace Qt::StringLiterals;

std::optional<qint64> ActionRequest::integer(const QString& key) const
{
    bool isNumber = false;
    const qint64 number = parameters.value(key).toLongLong(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

QJsonObject ActionRequest::toJson() const
{
    QJsonObject values;
    for (const auto& [key, value] : parameters.asKeyValueRange())
        values.insert(key, value);
    return {{u"id"_s, uuidText(id)},
            {u"provider"_s, rawValue(provider)},
            {u"actionType"_s, rawValue(actionType)},
            {u"parameters"_s, values},
            {u"reasoning"_s, reasoning},
            {u"createdAt"_s, ReferenceDate::seconds(createdAt)}};
}

std::optional<ActionRequest> ActionRequest::fromJson(const QJsonObject& json)
{
    const QUuid id = QUuid::fromString(json[u"id"].toString());
    const auto provider = fromRawValue<ActionProviderType>(json[u"provider"].toString());
    const auto actionType = fromRawValue<ActionType>(json[u"actionType"].toString());
    if (id.isNull() || !provider || !actionType || !json[u"parameters"].isObject() || !json[u"reasoning"].isString() ||
        !json[u"createdAt"].isDouble())
        return {};

    ActionParameters parameters;
    const QJsonObject values = json[u"parameters"].toObject();
    for (auto value = values.begin(); value != values.end(); ++value)
        parameters.insert(value.key(), value->toString());
    return ActionRequest{.id = id,
                         .provider = *provider,
                         .actionType = *actionType,
                         .parameters = parameters,
                         .reasoning = json[u"reasoning"].toString(),
                         .createdAt = ReferenceDate::date(json[u"createdAt"].toDouble())};
}
