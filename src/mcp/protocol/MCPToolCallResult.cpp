/*
 * Turns a tool's JSON result into typed blocks, and these into one text. `MCPToolCallResult::from`
 * hands the items to `MCPContentBlock::from`, which checks the type and picks the members that
 * belong to it. `textOutput` later asks each block for its readable text, so content without text
 * still leaves a line that describes it.
 */
#include "mcp/protocol/MCPToolCallResult.h"

#include <QCoreApplication>
#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {
std::optional<QString> textIn(const QJsonValue& json)
{
    const QJsonValue text = json[u"text"];
    // An empty text still counts as text; only a missing one or a value of another type gives
    // nothing.
    return text.isString() ? std::optional(text.toString()) : std::nullopt;
}
} // namespace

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
        return MCPContentBlock{.type = Type::resource,
                               .text = textIn(resource),
                               .mimeType = resource[u"mimeType"].toString(),
                               .uri = resource[u"uri"].toString()};
    }
    if (!type.isString())
        return {};
    const std::optional<QString> text = textIn(json);
    // Without a MIME type, the name of the type takes its place, so that `readableText` can at
    // least say "audio".
    return MCPContentBlock{.type = text ? Type::text : Type::other,
                           .text = text,
                           .mimeType = json[u"mimeType"].toString(type.toString()),
                           .uri = json[u"uri"].toString()};
}

QString MCPContentBlock::readableText() const
{
    if (text)
        return *text;
    QStringList about{uri, mimeType};
    about.removeAll(QString());
    return qtTrId("mcp.notShown").arg(about.join(u", "));
}

QString MCPToolCallResult::textOutput() const
{
    QStringList texts;
    for (const MCPContentBlock& block : content)
        texts << block.readableText();
    return texts.size() == 1 ? texts.first() : texts.join(u'\n'); // a single text can be large, so it isn't copied
}

MCPToolCallResult MCPToolCallResult::from(const QJsonObject& json)
{
    MCPToolCallResult result{.content = {}, .isError = json[u"isError"].toBool()};
    for (const QJsonValue item : json[u"content"].toArray()) {
        // An item that isn't an object discards all content but keeps the error flag, whereas an
        // object that `MCPContentBlock::from` refuses is only left out itself.
        if (!item.isObject())
            return {.content = {}, .isError = result.isError};
        if (const std::optional<MCPContentBlock> block = MCPContentBlock::from(item.toObject()))
            result.content.append(*block);
    }
    return result;
}
