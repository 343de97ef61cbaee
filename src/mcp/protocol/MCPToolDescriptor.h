#pragma once

#include <optional>
#include <QJsonObject>

/// A tool as its server lists it.
struct MCPToolDescriptor
{
    QString name;
    std::optional<QString> description = {};
    QJsonObject inputSchema = {};

    /// A line for each parameter, in the order of their names; nothing when the schema has no "properties".
    std::optional<QString> parameterSummary() const;

    /// The tools in the result of "tools/list" that have a name; nothing when it holds no list of objects.
    static std::optional<QList<MCPToolDescriptor>> listFrom(const QJsonValue& result);
};
