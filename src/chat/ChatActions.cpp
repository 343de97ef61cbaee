#include "chat/ChatActions.h"

#include "actions/ActionCoordinator.h"
#include "actions/ActionPromptBuilder.h"
#include "base/Log.h"
#include "base/text/Courtesies.h"
#include "base/text/Text.h"
#include "base/text/Words.h"
#include "chat/ChatPrompt.h"
#include "config/Settings.h"
#include "mcp/MCPServerManager.h"
#include "platform/KeyName.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// "I have deleted", "has been moved", "Erledigt!", in the languages in which models answer most.
constexpr QStringView report =
    uR"(\b(?:done|all set|completed|I(?:['’](?:ve|ll)| have| will| just)|(?:has|have) been|(?:was|were) \w+ed|sent|)"
    uR"(erledigt|fertig|gemacht|ich (?:habe|werde)|(?:habe|werde) ich|wurden?|)"
    uR"(c['’]est (?:fait|bon)|j['’]ai|(?:a|ont) été|hecho|listo|he \w+[dt]o|han? sido|fatto|ho \w+to|(?:è|sono) stat\w|)"
    uR"(feito|pronto|fo(?:i|ram) \w+d[oa]s?|gedaan|klaar|ik heb|(?:jag|jeg) har|klart|gotowe|zrobione|\w+[lł][ae]m|hotovo|)"
    uR"(готово|сделано|я \w+ла?|tamam\w*|\w+[dt][ıiuü]m)\b|完了|しました|已|好了|했습니다)";

/// Whether the user may take the answer for a report that their order has been carried out: it is short, or says their
/// words again. What they asked is only answered, and a text of theirs that was to be changed follows a colon.
bool soundsDone(const QString& answer, const QString& order)
{
    constexpr qsizetype sentence = 12;
    constexpr qsizetype paragraph = 60;
    static const QRegularExpression reports(report.toString(), QRegularExpression::CaseInsensitiveOption |
                                                                   QRegularExpression::UseUnicodePropertiesOption);
    const QString core = withoutCourtesies(order); // "Can you delete them?" is an order
    const bool isQuestion =
        ActionPromptBuilder::isQuestion(QString(core).remove(u'?')) || (endsInQuestionMark(order) && core == order);
    const QStringList ordered = wordsIn(core, 3);
    const QStringList told = wordsIn(answer);
    const QStringList handedOver = wordsIn(answer.section(u':', 1), 4);
    if (isQuestion || endsInQuestionMark(answer) || wordsIn(core).size() < 3 || told.size() > paragraph ||
        !answer.contains(reports) || countShared(handedOver, ordered) * 2 > handedOver.size())
        return false;
    const auto isTold = [&](const QString& word) { return holdsAlike(told, word); };
    return told.size() <= sentence || std::ranges::count_if(ordered, isTold) * 2 >= ordered.size();
}

/// A block that can't be read has no use for the user, either.
void noteThatNothingWasDone(ChatMessage& answer, const QString& read, const QString& order)
{
    static const QRegularExpression block(
        uR"(```(?:action\b|\w*(?:(?!```)[\s\S])*\bactionType\b)[\s\S]*?(?:\n```|\z))"_s);
    const bool isUnreadable = answer.content.contains(block) && !read.contains(u"actionType");
    if (order.isEmpty() || !(isUnreadable || soundsDone(answer.content, order)))
        return;
    if (isUnreadable)
        answer.content.remove(block);
    answer.content = QString(answer.content.trimmed() + u"\n\n"_s + qtTrId("chat.nothingDone")).trimmed();
}

/// Without it a model says that it can't read mails at all.
QString whereActionsWork()
{
    const QString key = keyName(Settings::shared().holdKey());
    return u"Here you can't reach the user's mail, messages and calendar. When they ask for something there, say that "
           "Quorin does it when they hold %1 and say it, or tap %2 and type it.\n\n"_s.arg(chordName(key, u"Shift"_s),
                                                                                           chordName(key, u"Ctrl"_s));
}
} // namespace

bool ChatActions::areAllowed(const ChatConversation& conversation)
{
    return !conversation.isConversationalOnly || Settings::shared().mcpEnabled();
}

Task<> ChatActions::awaitTools(std::stop_token stop)
{
    return MCPServerManager::shared().reconnect(2s, std::move(stop));
}

bool ChatActions::holdsOutsideText(const ChatConversation& conversation)
{
    return conversation.holdsToolText || std::ranges::any_of(conversation.messages, [](const ChatMessage& message) {
               return message.isUnasked || !ChatPrompt::parseStoredUserMessage(message.content).files.isEmpty();
           });
}

QString ChatActions::offer(const ChatConversation& conversation)
{
    const Settings& settings = Settings::shared();
    const QList<ActionProviderType> providers = ActionCoordinator::shared().providers.keys();
    const bool hasTools = settings.mcpEnabled() && !MCPServerManager::shared().allAvailableTools().isEmpty();
    if (!hasTools && !settings.automationEnabled())
        return {};
    if (!hasTools && conversation.isConversationalOnly)
        return providers.isEmpty() ? QString() : whereActionsWork();

    const QString block = ActionPromptBuilder::buildActionSystemPrompt(providers);
    if (block.isEmpty()) {
        logLine(u"[Quorin-Action] No providers registered — action prompt NOT injected"_s);
        return {};
    }
    logLine(u"[Quorin-Action] Injecting action prompt (%1 chars)"_s.arg(block.size()));
    return block + u"\n\n"_s;
}

QString ChatActions::offerForDictation()
{
    const QString block = Settings::shared().automationEnabled() ? offer({.isConversationalOnly = false}) : QString();
    return block.isEmpty() ? block : block + ActionPromptBuilder::presentTime() + u"\n\n"_s;
}

std::optional<ActionRequest> ChatActions::directIntent(const QString& question)
{
    const std::optional<ActionRequest> request = ActionPromptBuilder::detectDirectIntent(question);
    if (request)
        logLine(u"[Quorin-Action] Direct intent from chat: "_s + request->kind());
    return request;
}

QList<ActionRequest> ChatActions::takeFrom(ChatMessage& answer, const QString& read, const QString& order)
{
    QList<ActionRequest> requests = ActionPromptBuilder::parseActionRequests(answer.content, read);
    if (requests.isEmpty()) {
        noteThatNothingWasDone(answer, read, order);
        return {};
    }
    const auto deletesMail = [](const ActionRequest& request) {
        return request.provider == ActionProviderType::email && request.actionType == ActionType::remove;
    };
    const bool deletesSeveral = std::ranges::count_if(requests, deletesMail) > 1;
    for (ActionRequest& request : requests) {
        logLine(u"Parsed action from chat: "_s + request.kind());
        request.isOneOfSeveral = deletesSeveral && deletesMail(request);
    }
    answer.forModel = answer.content;
    answer.content = ActionPromptBuilder::stripActionBlocks(answer.content, read);
    answer.isStatus = answer.content.isEmpty();
    if (answer.isStatus)
        answer.content = qtTrId("chat.processingAction");
    return requests;
}

ChatMessage ChatActions::statusOf(const ActionRequest& action)
{
    return {.role = ChatMessage::Role::assistant,
            .content = ActionPromptBuilder::statusMessage(action),
            .forModel = ActionPromptBuilder::blockOf(action),
            .isStatus = true};
}

Task<ActionResult> ChatActions::carryOut(ActionRequest action)
{
    const ActionResult result = co_await ActionCoordinator::shared().propose(action);
    if (!result.listToRead)
        co_return result;
    ActionResult list = co_await ActionCoordinator::shared().propose(*result.listToRead);
    list.isQuestion = true;
    if (list.status == ActionStatus::executed) {
        list.output = result.displayMessage() + u"\n\n"_s + list.output.value_or(QString());
        list.gist = u"Nothing was done yet. "_s + list.gist.value_or(QString());
    }
    co_return list;
}

ChatMessage ChatActions::outcomeOf(const ActionResult& result)
{
    return {.role = ChatMessage::Role::outcome, .content = result.markdown(), .forModel = result.forModel()};
}
