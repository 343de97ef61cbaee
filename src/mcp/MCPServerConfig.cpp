#include "mcp/MCPServerConfig.h"

#include "base/EnumTable.h"
#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
struct Field
{
    QStringView key;
    QJsonValue::Type type;
    bool isOptional = false;
};

constexpr Field fields[] = {
    {u"id", QJsonValue::String},
    {u"name", QJsonValue::String},
    {u"transportType", QJsonValue::String},
    {u"command", QJsonValue::String, true},
    {u"args", QJsonValue::Array, true},
    {u"env", QJsonValue::Object, true},
    {u"url", QJsonValue::String, true},
    {u"headers", QJsonValue::Object, true},
    {u"isEnabled", QJsonValue::Bool},
    {u"timeoutSeconds", QJsonValue::Double},
    {u"createdAt", QJsonValue::Double},
    {u"updatedAt", QJsonValue::Double},
    {u"isEnterpriseLocked", QJsonValue::Bool},
};

constexpr auto transportNames = enumTable<MCPTransportType, QStringView>({
    {MCPTransportType::stdio, u"stdio"},
    {MCPTransportType::http, u"http"},
});

bool fits(const Field& field, const QJsonValue& value)
{
    if (value.isUndefined() || value.isNull())
        return field.isOptional;
    const auto holdsTexts = [](const auto& values) {
        return std::all_of(values.begin(), values.end(), [](const QJsonValue& item) { return item.isString(); });
    };
    return value.type() == field.type && holdsTexts(value.toArray()) && holdsTexts(value.toObject());
}

QJsonObject objectOf(const QMap<QString, QString>& texts)
{
    QJsonObject object;
    for (const auto& [key, text] : texts.asKeyValueRange())
        object.insert(key, text);
    return object;
}

QMap<QString, QString> textsOf(const QJsonObject& object)
{
    QMap<QString, QString> texts;
    for (const QString& key : object.keys())
        texts.insert(key, object[key].toString());
    return texts;
}
} // namespace

QString displayName(MCPTransportType type)
{
    return type == MCPTransportType::http ? qtTrId("mcp.transport.http") : qtTrId("mcp.transport.stdio");
}

std::chrono::seconds MCPServerConfig::timeLimit() const
{
    constexpr qint64 week = 7 * 24 * 3600;
    return std::chrono::seconds(timeoutSeconds < 1 ? defaultTimeoutSeconds : std::min(timeoutSeconds, week));
}

QJsonObject MCPServerConfig::toJson() const
{
    QJsonObject json{{u"id"_s, uuidText(id)},
                     {u"name"_s, name},
                     {u"transportType"_s, transportNames[int(transportType)].toString()},
                     {u"isEnabled"_s, isEnabled},
                     {u"timeoutSeconds"_s, timeoutSeconds},
                     {u"createdAt"_s, ReferenceDate::seconds(createdAt)},
                     {u"updatedAt"_s, ReferenceDate::seconds(updatedAt)},
                     {u"isEnterpriseLocked"_s, isEnterpriseLocked}};
    const auto add = [&json](QStringView key, const auto& value) {
        if (!value.isEmpty())
            json.insert(key, value);
    };
    add(u"command", command);
    add(u"args", QJsonArray::fromStringList(args));
    add(u"env", objectOf(env));
    add(u"url", url);
    add(u"headers", objectOf(headers));
    return json;
}

std::optional<MCPServerConfig> MCPServerConfig::fromJson(const QJsonObject& json)
{
    const QUuid id = QUuid::fromString(json[u"id"].toString());
    const auto transport = std::ranges::find(transportNames, json[u"transportType"].toString());
    if (id.isNull() || transport == transportNames.end() ||
        !std::ranges::all_of(fields, [&](const Field& field) { return fits(field, json[field.key]); }))
        return {};
    return MCPServerConfig{.id = id,
                           .name = json[u"name"].toString(),
                           .transportType = MCPTransportType(transport - transportNames.begin()),
                           .command = json[u"command"].toString(),
                           .args = json[u"args"].toVariant().toStringList(),
                           .env = textsOf(json[u"env"].toObject()),
                           .url = json[u"url"].toString(),
                           .headers = textsOf(json[u"headers"].toObject()),
                           .isEnabled = json[u"isEnabled"].toBool(),
                           .timeoutSeconds = json[u"timeoutSeconds"].toInteger(),
                           .createdAt = ReferenceDate::date(json[u"createdAt"].toDouble()),
                           .updatedAt = ReferenceDate::date(json[u"updatedAt"].toDouble()),
                           .isEnterpriseLocked = json[u"isEnterpriseLocked"].toBool()};
}
