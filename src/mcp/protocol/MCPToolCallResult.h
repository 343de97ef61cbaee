#pragma once

#include <optional>
#include <QJsonObject>

/// One item of what a tool returns.
struct MCPContentBlock
{
    enum class Type { text, image, resource };

    Type type = Type::text;
    QString text = {};     ///< of a text or a resource
    QString data = {};     ///< of an image, as the server encoded it
    QString mimeType = {}; ///< of an image
    QString uri = {};      ///< of a resource

    /// Nothing when the object lacks what its type needs. An unknown type with a text is a text.
    static std::optional<MCPContentBlock> from(const QJsonObject& json);
};

struct MCPToolCallResult
{
    QList<MCPContentBlock> content;
    bool isError = false;

    /// The text blocks, with line feeds between them.
    QString textOutput() const;

    static MCPToolCallResult from(const QJsonObject& json);
};
