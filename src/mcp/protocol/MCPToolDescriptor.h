#pragma once

#include <optional>
#include <QJsonObject>

/// A tool in a server's list.
struct MCPToolDescriptor
{
    QString name;
    std::optional<QString> description = {};
    QJsonObject inputSchema = {};
    // What the server says about the tool. If it doesn't say anything, these are false.
    bool isReadOnly = false;
    bool isDestructive = false;
    bool contactsOtherSystems = false;

    /// The first sentence of the description.
    QString purpose() const;

    /// Has a line for each parameter with its structure, sorted by name: "edits: [{newText, oldText}]". Returns nothing
    /// if the schema doesn't have "properties".
    std::optional<QString> parameterSummary() const;

    /// Returns the tools that have a name from the result of "tools/list". Returns nothing if the result isn't a list
    /// of objects.
    static std::optional<QList<MCPToolDescriptor>> listFrom(const QJsonValue& result);
};
