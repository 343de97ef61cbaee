#pragma once

#include <optional>
#include <QJsonObject>

/// One item of what a tool returns.
struct MCPContentBlock
{
    enum class Type { text, image, resource, other };

    Type type = Type::text;
    std::optional<QString> text = {}; ///< of a text, or of a resource that is one
    QString data = {};                ///< of an image, as the server encoded it
    QString mimeType = {};
    QString uri = {}; ///< of a resource, or of a link to one

    /// Nothing when the object lacks what its type needs. An unknown type with a text is a text.
    static std::optional<MCPContentBlock> from(const QJsonObject& json);

    /// Its text, or a line that tells what there is beside text.
    QString readableText() const;
};

struct MCPToolCallResult
{
    QList<MCPContentBlock> content;
    bool isError = false;

    /// What can be read of the blocks, with line feeds between them.
    QString textOutput() const;

    static MCPToolCallResult from(const QJsonObject& json);
};
