#include "mcp/MCPServerConfig.h"

#include "base/EnumTable.h"
#include "base/ReferenceDate.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

namespace {
constexpr auto transportNames = enumTable<MCPTransportType, QStringView>({
    {MCPTransportType::stdio, u"stdio"},
    {MCPTransportType::http, u"http"},
});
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
    add(u"env", JsonReader::objectOf(env));
    add(u"url", url);
    add(u"headers", JsonReader::objectOf(headers));
    return json;
}

MCPServerConfig MCPServerConfig::fromJson(const QJsonObject& json)
{
    const JsonReader read(json);
    return {.id = read.id(u"id"),
            .name = read.text(u"name"),
            .transportType = read.enumValue<MCPTransportType>(u"transportType", transportNames),
            .command = read.ifPresent(&JsonReader::text, u"command").value_or(u""_s),
            .args = read.ifPresent(&JsonReader::texts, u"args").value_or(QStringList()),
            .env = read.ifPresent(&JsonReader::textsByName, u"env").value_or(QMap<QString, QString>()),
            .url = read.ifPresent(&JsonReader::text, u"url").value_or(u""_s),
            .headers = read.ifPresent(&JsonReader::textsByName, u"headers").value_or(QMap<QString, QString>()),
            .isEnabled = read.flag(u"isEnabled"),
            .timeoutSeconds = read.integer<qint64>(u"timeoutSeconds"),
            .createdAt = read.date(u"createdAt"),
            .updatedAt = read.date(u"updatedAt"),
            .isEnterpriseLocked = read.flag(u"isEnterpriseLocked")};
}
