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

struct JsonObjectText
{
    QByteArray json;
    qsizetype end; ///< the position after the object in the answer
};

/// Reads the JSON object at `start`. Corrects mistakes if the meaning is clear: a comma before a closing bracket,
/// comments, single quotes, and a missing last brace at the end of the block. Returns nothing if the object is
/// incomplete, because half of an email may be missing.
std::optional<JsonObjectText> objectAt(QStringView text, qsizetype start)
{
    const QStringView content = text.sliced(start + 1).trimmed();
    const QChar quote = content.startsWith(u'\'') ? u'\'' : u'"';
    int depth = 0;
    bool isInString = false;
    QString json;
    const auto dropComma = [&json] {
        while (json.back().isSpace())
            json.chop(1);
        if (json.endsWith(u','))
            json.chop(1);
    };
    for (qsizetype position = start; position < text.size(); ++position) {
        const QChar character = text[position];
        const QStringView rest = text.sliced(position);
        if (isInString && character == u'\\' && rest.size() > 1) {
            json += rest.startsWith(u"\\'") ? u"'"_s : rest.first(2).toString();
            ++position;
        } else if (character == quote) {
            isInString = !isInString;
            json += u'"';
        } else if (isInString) {
            json += character == u'"' ? u"\\\""_s : QString(character);
        } else if (rest.startsWith(u"//")) {
            const qsizetype end = rest.indexOf(u'\n');
            position += (end < 0 ? rest.size() : end) - 1;
        } else if (depth == 1 && rest.startsWith(u"```")) {
            dropComma();
            return JsonObjectText{(json + u'}').toUtf8(), position};
        } else {
            if (character == u'}' || character == u']')
                dropComma();
            json += character;
            depth += character == u'{' ? 1 : character == u'}' ? -1 : 0;
            if (depth == 0)
                return JsonObjectText{json.toUtf8(), position + 1};
        }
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

/// Finds the value for a name that the model wrote differently: "Send", "send_email", "sendEmail".
template <ActionEnum Enum> std::optional<Enum> valueOf(const QString& text, const QString& provider = {})
{
    const auto lettersIn = [](QString name) {
        return name.removeIf([](QChar character) { return !character.isLetter(); }).toLower();
    };
    for (const ActionTerm<Enum>& term : actionTerms<Enum>()) {
        const QString name = lettersIn(term.rawValue.toString());
        if (lettersIn(text) == name || (!provider.isEmpty() && lettersIn(text) == name + lettersIn(provider)))
            return term.value;
    }
    return {};
}

/// Models also use more natural names for calendar actions: "create", "create_event", "update".
QString calendarAction(const QString& text)
{
    const QString name = text.toLower().remove(u"event"_s);
    return name.startsWith(u"create") ? u"send"_s : name.startsWith(u"update") ? u"modify"_s : name;
}

std::optional<ActionRequest> parseJSON(const QJsonObject& json)
{
    auto provider = valueOf<ActionProviderType>(json[u"provider"].toString());
    if (!provider && ToolCall::isServer(json[u"provider"].toString()))
        provider = ActionProviderType::mcp;
    const bool isTool = provider == ActionProviderType::mcp && json[u"actionType"].isString();
    QString action = json[json.contains(u"actionType") ? u"actionType" : u"action"].toString();
    if (provider == ActionProviderType::calendar)
        action = calendarAction(action);
    const auto actionType = isTool ? ActionType::mcpTool : valueOf<ActionType>(action, json[u"provider"].toString());
    if (!provider || !actionType)
        return {};
    ActionRequest request{.provider = *provider, .actionType = *actionType, .reasoning = json[u"reasoning"].toString()};
    if (isTool) {
        request.parameters = ToolCall::parametersIn(json);
        return request;
    }
    QJsonObject parameters = json[u"parameters"].toObject();
    if (!json.contains(u"parameters")) {
        parameters = json;
        for (const QLatin1StringView key : {"provider"_L1, "actionType"_L1, "action"_L1, "reasoning"_L1})
            parameters.remove(key);
    }
    for (auto parameter = parameters.begin(); parameter != parameters.end(); ++parameter) {
        if (!parameter->isNull()) // null is how models leave something out, so it must not become an event's title
            request.parameters.insert(parameter.key(), textOf(*parameter));
    }
    return request;
}

struct Proposal
{
    ActionRequest request;
    qsizetype start; ///< where the action's JSON object begins
    qsizetype end;
    bool mayBeExample; ///< it isn't in an action block
    bool isRepeated = false;
};

QString withoutSpaces(QString text)
{
    return text.removeIf([](QChar character) { return character.isSpace(); });
}

/// Finds proposals in any kind of code block, or without one. The next fence doesn't necessarily end a block, because a
/// parameter may contain one.
QList<Proposal> proposalsIn(QStringView answer, const QString& sourceText)
{
    QList<Proposal> proposals;
    bool isInActionBlock = false;
    qsizetype end = 0;
    for (qsizetype start = answer.indexOf(u'{'); start >= 0; start = answer.indexOf(u'{', end)) {
        const QStringView precedingText = answer.sliced(end, start - end);
        if (const qsizetype fence = precedingText.lastIndexOf(u"```"); fence >= 0)
            isInActionBlock = precedingText.sliced(fence).startsWith(opening);
        // Code may contain a single quotation mark or brace. Without this limit, the search for the matching one would
        // run into the next action.
        const qsizetype nextBlock = answer.indexOf(opening, start);
        const qsizetype limit = nextBlock < 0 ? answer.size() : nextBlock;
        const std::optional<JsonObjectText> object = objectAt(answer.first(limit), start);
        end = object ? object->end : limit;
        QJsonObject json = object ? QJsonDocument::fromJson(object->json).object() : QJsonObject();
        if (json.size() == 1 && json.begin()->isObject()) // {"action": {…}}
            json = json.begin()->toObject();
        // Outside an action block, an object without the right keys is an example or code.
        const bool isWholeAnswer = end - start == answer.trimmed().size();
        if (!isInActionBlock && !(json.contains(u"actionType") && (isWholeAnswer || json.contains(u"parameters"))))
            continue;
        if (auto request = parseJSON(json)) {
            if (!isInActionBlock)
                request->doubts << qtTrId("action.maybeExample");
            proposals.append({*request, start, end, !isInActionBlock});
        }
    }
    const QString source = proposals.isEmpty() ? QString() : withoutSpaces(sourceText);
    proposals.removeIf([&](const Proposal& proposal) {
        const QStringView text = answer.sliced(proposal.start, proposal.end - proposal.start);
        return source.contains(withoutSpaces(text.toString()));
    });
    // Small models repeat themselves, which could send an email twice. Tool calls may be repeated on purpose. If an
    // action is proposed both as an example and for real, keep the real one.
    const auto rank = [](const Proposal& proposal) { return std::pair(proposal.mayBeExample, proposal.start); };
    const auto isRepeated = [&](const Proposal& proposal) {
        return proposal.request.provider != ActionProviderType::mcp &&
               std::ranges::any_of(proposals, [&](const Proposal& other) {
                   return rank(other) < rank(proposal) && other.request.kind() == proposal.request.kind() &&
                          other.request.parameters == proposal.request.parameters;
               });
    };
    for (Proposal& proposal : proposals)
        proposal.isRepeated = isRepeated(proposal);
    return proposals;
}
} // namespace

QList<ActionRequest> ActionPromptBuilder::parseActionRequests(const QString& answer, const QString& sourceText)
{
    QList<ActionRequest> requests;
    for (const Proposal& proposal : proposalsIn(answer, sourceText)) {
        if (!proposal.isRepeated)
            requests << proposal.request;
    }
    return requests;
}

QString ActionPromptBuilder::stripActionBlocks(const QString& answer, const QString& sourceText, bool removesExamples)
{
    // Also removes the code fences around the actions. Skips other blocks completely. Otherwise, their closing fences
    // would be mistaken for opening ones.
    static const QRegularExpression blocks(
        uR"((?m)^\h*```(?:(?!\n\h*```)[^\x{FFFC}])*+\n\h*```(*SKIP)(*F)|)"
        uR"(\s*(?:```\w*[\s,\[\]]*\x{FFFC}(?:[\s,\[\]]*\x{FFFC})*(?:[\s,\[\]]*```)?|\x{FFFC}))"_s);
    QString remainingText = answer;
    for (const Proposal& proposal : proposalsIn(answer, sourceText) | std::views::reverse) {
        if (removesExamples || !proposal.mayBeExample)
            remainingText.replace(proposal.start, proposal.end - proposal.start, QChar::ObjectReplacementCharacter);
    }
    return remainingText.remove(blocks).trimmed();
}

bool ActionPromptBuilder::hasUnparsedAction(const QString& answer, const QString& sourceText)
{
    static const QRegularExpression block(uR"((?s)```action(?![\w-])((?:(?!```).)*))"_s);
    const QString source = withoutSpaces(sourceText);
    for (const QRegularExpressionMatch& found : block.globalMatch(stripActionBlocks(answer, sourceText))) {
        if (!source.contains(withoutSpaces(found.captured(1))))
            return true;
    }
    return false;
}

QString ActionPromptBuilder::actionBlock(const ActionRequest& request)
{
    QJsonObject parameters;
    for (const auto& [key, value] : request.parameters.asKeyValueRange())
        parameters.insert(key, value);
    return u"%1\n%2\n```"_s.arg(
        opening, QString::fromUtf8(Json::compact(QJsonObject{{u"provider"_s, rawValue(request.provider)},
                                                             {u"actionType"_s, rawValue(request.actionType)},
                                                             {u"parameters"_s, parameters}})));
}

bool ActionPromptBuilder::hasStartedAction(QStringView answer, qsizetype pieceSize)
{
    constexpr QStringView firstKey = u"\"provider\"";
    constexpr QStringView secondKey = u"\"actionType\"";
    // The previous piece may have ended in the middle of a key, so search its end again.
    const QStringView latestText = answer.right(pieceSize + secondKey.size());
    return latestText.contains(opening) || (latestText.contains(secondKey) && answer.contains(firstKey));
}
