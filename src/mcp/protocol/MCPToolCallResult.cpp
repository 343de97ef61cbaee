#include "mcp/protocol/MCPToolCallResult.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

std::optional<MCPContentBlock> MCPContentBlock::from(const QJsonObject& json)
{
    const QJsonValue type = json[u"type"];
    if (type == u"image"_s) {
        if (!json[u"data"].isString() || !json[u"mimeType"].isString())
            return {};
        return MCPContentBlock{
            .type = Type::image, .data = json[u"data"].toString(), .mimeType = json[u"mimeType"].toString()};
    }
    if (type == u"resource"_s) {
        const QJsonValue resource = json[u"resource"];
        return MCPContentBlock{
            .type = Type::resource, .text = resource[u"text"].toString(), .uri = resource[u"uri"].toString()};
    }
    if (!type.isString() || !json[u"text"].isString())
        return {};
    return MCPContentBlock{.text = json[u"text"].toString()};
}

QString MCPToolCallResult::textOutput() const
{
    QStringList texts;
    for (const MCPContentBlock& block : content) {
        if (block.type == MCPContentBlock::Type::text)
            texts << block.text;
    }
    return texts.size() == 1 ? texts.first() : texts.join(u'\n'); // one text, however large, isn't copied
}

MCPToolCallResult MCPToolCallResult::from(const QJsonObject& json)
{
    MCPToolCallResult result{.content = {}, .isError = json[u"isError"].toBool()};
    for (const QJsonValue item : json[u"content"].toArray()) {
        if (!item.isObject())
            return {.content = {}, .isError = result.isError};
        if (const std::optional<MCPContentBlock> block = MCPContentBlock::from(item.toObject()))
            result.content.append(*block);
    }
    return result;
}
