#include "actions/ActionPromptBuilder.h"
#include "actions/tools/ToolCall.h"
#include "base/Json.h"

#include <algorithm>
#include <QJsonArray>
#include <QJsonDocument>
#include <QRegularExpression>
#include <ranges>

using namespace Qt::StringLiterals;

namespace {
constexpr QStringView opening = u"```action";

/// The position behind the JSON object that begins at `start`; nothing when it doesn't end.
std::optional<qsizetype> endOfObject(QStringView text, qsizetype start)
{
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

QString textOf(const QJsonValue& value)
{
    if (value.isBool())
        return QString::number(value.toBool());
    if (const QJsonArray list = value.toArray();
        !list.isEmpty() && std::ranges::all_of(list, [](const QJsonValue& each) { return each.isString(); }))
        return QVariant(list.toVariantList()).toStringList().join(u", "_s);
    return value.isString() ? value.toString() : QString::fromUtf8(Json::compact(value));
}

std::optional<ActionRequest> parseJSON(const QJsonObject& json)
{
    const auto provider = fromRawValue<ActionProviderType>(json[u"provider"].toString());
    const bool isTool = provider == ActionProviderType::mcp && json[u"actionType"].isString();
    const auto actionType = isTool ? ActionType::mcpTool : fromRawValue<ActionType>(json[u"actionType"].toString());
    if (!provider || !actionType)
        return {};
    ActionRequest request{.provider = *provider, .actionType = *actionType, .reasoning = json[u"reasoning"].toString()};
    if (isTool) {
        request.parameters = ToolCall::parametersIn(json);
        return request;
    }
    const QJsonObject parameters = json[u"parameters"].toObject();
    for (auto parameter = parameters.begin(); parameter != parameters.end(); ++parameter) {
        if (!parameter->isNull()) // a model's way to say "not given", and no title for an event
            request.parameters.insert(parameter.key(), textOf(*parameter));
    }
    return request;
}

struct Proposal
{
    ActionRequest request;
    qsizetype start; ///< of its object
    qsizetype end;
};

QString withoutSpaces(QString text)
{
    return text.removeIf([](QChar character) { return character.isSpace(); });
}

/// In a block of any kind, or without one. A block doesn't end at the next fence: a parameter may hold one.
QList<Proposal> proposalsIn(QStringView answer, const QString& read)
{
    QList<Proposal> proposals;
    for (qsizetype start = answer.indexOf(u'{'); start >= 0; start = answer.indexOf(u'{', start)) {
        const std::optional<qsizetype> end = endOfObject(answer, start);
        if (!end)
            break;
        const QByteArray json = answer.sliced(start, *end - start).toUtf8();
        if (const auto request = parseJSON(QJsonDocument::fromJson(json).object()))
            proposals.append({*request, start, *end});
        start = *end;
    }
    const QString source = proposals.isEmpty() ? QString() : withoutSpaces(read);
    proposals.removeIf([&](const Proposal& proposal) {
        const QStringView text = answer.sliced(proposal.start, proposal.end - proposal.start);
        return source.contains(withoutSpaces(text.toString()));
    });
    return proposals;
}
} // namespace

QList<ActionRequest> ActionPromptBuilder::parseActionRequests(const QString& answer, const QString& read)
{
    QList<ActionRequest> requests;
    for (const Proposal& proposal : proposalsIn(answer, read))
        requests << proposal.request;
    return requests;
}

QString ActionPromptBuilder::stripActionBlocks(const QString& answer, const QString& read)
{
    static const QRegularExpression emptyBlock(uR"(```(?:\w*[\s,\[\]]*(?=```|\z)|action\s*)(?:```)?)"_s);
    QString rest = answer;
    for (const Proposal& proposal : proposalsIn(answer, read) | std::views::reverse)
        rest.remove(proposal.start, proposal.end - proposal.start);
    return rest.remove(emptyBlock).trimmed();
}

QString ActionPromptBuilder::blockOf(const ActionRequest& request)
{
    QJsonObject parameters;
    for (const auto& [key, value] : request.parameters.asKeyValueRange())
        parameters.insert(key, value);
    return u"%1\n%2\n```"_s.arg(
        opening, QString::fromUtf8(Json::compact(QJsonObject{{u"provider"_s, rawValue(request.provider)},
                                                             {u"actionType"_s, rawValue(request.actionType)},
                                                             {u"parameters"_s, parameters}})));
}

bool ActionPromptBuilder::hasBegunAction(QStringView answer, qsizetype pieceSize)
{
    constexpr QStringView first = u"\"provider\"";
    constexpr QStringView second = u"\"actionType\"";
    const QStringView latest = answer.right(pieceSize + second.size()); // a piece may end what the one before began
    return latest.contains(opening) || latest.contains(second) ||
           (latest.contains(first) && answer.trimmed().startsWith(u'{'));
}
