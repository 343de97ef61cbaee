#pragma once

#include <optional>
#include <QJsonObject>

/// A tool as its server lists it.
struct MCPToolDescriptor
{
    QString name;
    std::optional<QString> description = {};
    QJsonObject inputSchema = {};
    // What its server says of it. Absent is false.
    bool isReadOnly = false;
    bool isDestructive = false;
    bool reachesOutside = false; ///< its server talks to others

    /// The first sentence of its description.
    QString purpose() const;

    /// A line for each parameter, in the order of their names, with its shape: "edits: [{newText, oldText}]". Nothing
    /// when the schema has no "properties".
    std::optional<QString> parameterSummary() const;

    /// The tools in the result of "tools/list" that have a name; nothing when it holds no list of objects.
    static std::optional<QList<MCPToolDescriptor>> listFrom(const QJsonValue& result);
};
