#include "actions/ActionPromptBuilder.h"
#include "ai/ReplyJson.h"
#include "base/Json.h"

#include <QJsonDocument>

using namespace Qt::StringLiterals;

namespace {
constexpr QStringView opening = u"```action";
constexpr QStringView fence = u"```";

qsizetype afterSpace(QStringView text, qsizetype position)
{
    while (position < text.size() && text[position].isSpace())
        ++position;
    return position;
}

/// The position behind the JSON object that begins at `start`; nothing when none begins there, or it doesn't end.
std::optional<qsizetype> endOfObject(QStringView text, qsizetype start)
{
    if (!text.sliced(start).startsWith(u'{'))
        return {};
    int depth = 0;
    bool isInString = false;
    for (qsizetype position = start; position < text.size(); ++position) {
        const QChar character = text[position];
        if (isInString && character == u'\\')
            ++position;
        else if (character == u'"')
            isInString = !isInString;
        else if (!isInString && character == u'{')
            ++depth;
        else if (!isInString && character == u'}' && --depth == 0)
            return position + 1;
    }
    return {};
}

struct Block
{
    QStringView before;
    QStringView content;
    QStringView after;
};

/// A block ends where its object ends, not at the next fence: a parameter may hold one.
std::optional<Block> firstBlock(QStringView answer)
{
    const qsizetype marker = answer.indexOf(opening);
    if (marker < 0)
        return {};
    const qsizetype start = afterSpace(answer, marker + opening.size());
    const qsizetype nextFence = answer.indexOf(fence, start);
    const qsizetype end = endOfObject(answer, start).value_or(nextFence < 0 ? answer.size() : nextFence);
    const QStringView rest = answer.sliced(afterSpace(answer, end));
    return Block{answer.first(marker), answer.sliced(start, end - start),
                 rest.startsWith(fence) ? rest.sliced(fence.size()) : answer.sliced(end)};
}

bool namesAnAction(QStringView text)
{
    return text.contains(u"\"provider\"") && text.contains(u"\"actionType\"");
}

QString textOf(const QJsonValue& value)
{
    if (value.isBool())
        return QString::number(value.toBool());
    return value.isString() ? value.toString() : QString::fromUtf8(Json::compact(value));
}

std::optional<ActionRequest> parseJSON(const QJsonObject& json)
{
    const auto provider = fromRawValue<ActionProviderType>(json[u"provider"].toString());
    const auto actionType = fromRawValue<ActionType>(json[u"actionType"].toString());
    if (!provider || !actionType)
        return {};
    ActionRequest request{.provider = *provider, .actionType = *actionType, .reasoning = json[u"reasoning"].toString()};
    const QJsonObject parameters = json[u"parameters"].toObject();
    for (auto parameter = parameters.begin(); parameter != parameters.end(); ++parameter) {
        if (!parameter->isNull()) // a model's way to say "not given", and no title for an event
            request.parameters.insert(parameter.key(), textOf(*parameter));
    }
    return request;
}

std::optional<ActionRequest> parseRawJSON(QStringView answer)
{
    return namesAnAction(answer) ? parseJSON(objectIn(answer)) : std::nullopt;
}
} // namespace

std::optional<ActionRequest> ActionPromptBuilder::parseActionRequest(const QString& answer)
{
    const std::optional<Block> block = firstBlock(answer);
    const std::optional<ActionRequest> request =
        block ? parseJSON(QJsonDocument::fromJson(block->content.toUtf8()).object()) : std::nullopt;
    return request ? request : parseRawJSON(answer);
}

QString ActionPromptBuilder::stripActionBlock(const QString& answer)
{
    if (const std::optional<Block> block = firstBlock(answer))
        return block->before.toString().append(block->after).trimmed();
    const QStringView text = QStringView(answer).trimmed();
    return text.startsWith(u'{') && text.endsWith(u'}') && namesAnAction(text) ? QString() : answer;
}

bool ActionPromptBuilder::hasBegunAction(QStringView answer, qsizetype pieceSize)
{
    constexpr QStringView key = u"\"provider\"";
    const QStringView latest = answer.right(pieceSize + key.size()); // a piece may end what the one before began
    return latest.contains(opening) || (latest.contains(key) && answer.trimmed().startsWith(u'{'));
}
