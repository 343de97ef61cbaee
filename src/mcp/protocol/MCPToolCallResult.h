#pragma once

#include <optional>
#include <QJsonObject>

/// An item in a tool's result.
struct MCPContentBlock
{
    enum class Type { text, image, resource, other };

    Type type = Type::text;
    std::optional<QString> text = {}; ///< for text, or a resource that contains text
    QString data = {};                ///< for an image, as the server encoded it
    QString mimeType = {};
    QString uri = {}; ///< for a resource, or a link to one

    /// Returns nothing if the object lacks what its type requires. Unknown types that contain text are treated as text.
    static std::optional<MCPContentBlock> from(const QJsonObject& json);

    /// The text, or a line that describes other content.
    QString readableText() const;
};

struct MCPToolCallResult
{
    QList<MCPContentBlock> content;
    bool isError = false;

    /// The readable text of all blocks, one per line.
    QString textOutput() const;

    static MCPToolCallResult from(const QJsonObject& json);
};
