#pragma once

#include <optional>
#include <QJsonObject>

/// An item in a tool's result.
struct MCPContentBlock
{
    enum class Type { text, image, resource, other };

    Type type = Type::text;
    std::optional<QString> text = {}; ///< only set for text, and for resources that contain text
    QString data = {};                ///< an image in Base64
    QString mimeType = {};
    QString uri = {}; ///< only set for resources and links to them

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
