#include "mcp/protocol/MCPToolDescriptor.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

std::optional<QString> MCPToolDescriptor::parameterSummary() const
{
    if (!inputSchema[u"properties"].isObject())
        return {};
    const QJsonObject properties = inputSchema[u"properties"].toObject();
    const QJsonArray required = inputSchema[u"required"].toArray();
    const bool areNames =
        std::all_of(required.begin(), required.end(), [](const QJsonValue& name) { return name.isString(); });

    QStringList lines;
    for (const QString& name : properties.keys()) {
        const QJsonValue property = properties[name];
        QString line = u"  - %1: %2"_s.arg(name, property[u"type"].toString(u"any"_s));
        if (areNames && required.contains(name))
            line += u" (required)"_s;
        if (const QString purpose = property[u"description"].toString(); !purpose.isEmpty())
            line += u" — "_s + purpose;
        lines << line;
    }
    return lines.join(u'\n');
}

std::optional<QList<MCPToolDescriptor>> MCPToolDescriptor::listFrom(const QJsonValue& result)
{
    if (!result[u"tools"].isArray())
        return {};
    QList<MCPToolDescriptor> tools;
    for (const QJsonValue tool : result[u"tools"].toArray()) {
        if (!tool.isObject())
            return {};
        if (!tool[u"name"].isString())
            continue;
        tools.append({.name = tool[u"name"].toString(), .inputSchema = tool[u"inputSchema"].toObject()});
        if (tool[u"description"].isString())
            tools.last().description = tool[u"description"].toString();
    }
    return tools;
}
