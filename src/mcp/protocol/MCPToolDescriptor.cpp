/*
 * Reads a server's list of tools, and condenses descriptions and schemas into short text.
 * `listFrom` fills the descriptors; `purpose` and `parameterSummary` then work from their stored
 * members alone. Schemas are walked recursively to a limited depth, and descriptions are cut to
 * their first sentence.
 */
#include "mcp/protocol/MCPToolDescriptor.h"

#include <QJsonArray>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString firstSentence(const QString& text)
{
    // A mark only ends the sentence before a space and not after "e.g" or "i.e": "Reads files,
    // e.g. logs. Slow." gives "Reads files, e.g. logs".
    static const QRegularExpression end(uR"((?<!\be\.g)(?<!\bi\.e)[.!?](?=\s))"_s);
    const QString line = text.simplified();
    const qsizetype last = line.indexOf(end);
    return last < 0 ? line : line.first(last);
}

/// Describes a structure: "[{name, observations: [string]}]". For simple values in an object, the name is enough.
QString describeSchema(const QJsonValue& schema, int depth = 0)
{
    // Limits the recursion for deeply nested schemas; at this depth, only the type's name is
    // given.
    constexpr int maxDepth = 5;
    const QString type = schema[u"type"].toString(u"any"_s);
    if (depth < maxDepth && schema[u"items"].isObject())
        return u'[' + describeSchema(schema[u"items"], depth + 1) + u']';
    const QJsonObject properties = schema[u"properties"].toObject();
    if (depth == maxDepth || properties.isEmpty())
        return type;
    QStringList members;
    for (const QString& name : properties.keys()) {
        const QString shape = describeSchema(properties[name], depth + 1);
        members << (shape.startsWith(u'[') || shape.startsWith(u'{') ? name + u": "_s + shape : name);
    }
    return u'{' + members.join(u", ") + u'}';
}
} // namespace

QString MCPToolDescriptor::purpose() const
{
    return firstSentence(description.value_or(u"No description"_s));
}

std::optional<QString> MCPToolDescriptor::parameterSummary() const
{
    // Returns nothing if the schema has no object of properties; an empty object gives an empty
    // text instead.
    if (!inputSchema[u"properties"].isObject())
        return {};
    const QJsonObject properties = inputSchema[u"properties"].toObject();
    const QJsonArray required = inputSchema[u"required"].toArray();
    // A single entry that isn't a text makes the list unreliable, so no parameter is marked as
    // required then.
    const bool areNames =
        std::all_of(required.begin(), required.end(), [](const QJsonValue& name) { return name.isString(); });

    QStringList lines;
    for (const QString& name : properties.keys()) {
        const QJsonValue property = properties[name];
        QString line = u"  - %1: %2"_s.arg(name, describeSchema(property));
        if (areNames && required.contains(name))
            line += u" (required)"_s;
        if (const QString purpose = firstSentence(property[u"description"].toString()); !purpose.isEmpty())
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
        // An entry that isn't an object invalidates the whole list, while a tool without a name is
        // only skipped.
        if (!tool.isObject())
            return {};
        if (!tool[u"name"].isString())
            continue;
        tools.append({.name = tool[u"name"].toString(), .inputSchema = tool[u"inputSchema"].toObject()});
        const QJsonValue hints = tool[u"annotations"];
        tools.last().isReadOnly = hints[u"readOnlyHint"].toBool();
        // A tool that claims to be read-only is never marked as destructive, whatever its other
        // hint says.
        tools.last().isDestructive = !tools.last().isReadOnly && hints[u"destructiveHint"].toBool();
        tools.last().contactsOtherSystems = hints[u"openWorldHint"].toBool();
        if (tool[u"description"].isString())
            tools.last().description = tool[u"description"].toString();
    }
    return tools;
}
