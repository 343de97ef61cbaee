#include "chat/MissingActions.h"

#include "actions/ActionPromptBuilder.h"
#include "actions/mail/MailRequest.h"
#include "ai/CurrentAIService.h"
#include "ai/models/OwnComputers.h"
#include "ai/prompts/ReplyKeyword.h"
#include "ai/secrets/SecretSearch.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "chat/ChatActions.h"
#include "chat/ChatPrompt.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Doubt = MissingActions::Doubt;
using Role = ChatMessage::Role;

namespace {
/// The question that led to the answer.
const ChatMessage& questionOf(const Doubt& doubt)
{
    return doubt.turns[doubt.turns.size() - 2];
}

/// The length of the answer without what the conversation already contains. "I've sent this email" may be followed by
/// the whole email.
qsizetype newTextSize(const QList<ChatMessage>& turns)
{
    static const QRegularExpression quoteMarks(uR"(^[>\s]+|\s+$)"_s);
    qsizetype size = 0;
    for (QString line : turns.last().content.split(u'\n')) {
        line.remove(quoteMarks);
        if (std::none_of(turns.begin(), turns.end() - 1, [&](const auto& turn) { return turn.content.contains(line); }))
            size += line.size();
    }
    return size;
}

/// A long answer is usually just an answer, unless the user asked for an action, or already has in this chat. Nobody
/// mistakes "At what time?" for a claim. But "Done! Anything else?" also ends with a question mark.
bool mayBeClaim(const Doubt& doubt)
{
    constexpr qsizetype longest = 300;
    const bool wantsActions = questionOf(doubt).asksForAction || !doubt.conversation->actions.isEmpty();
    static const QRegularExpression sentenceEnd(uR"([.!。！]\s|\n)"_s);
    const QString& answer = doubt.turns.last().content;
    return (wantsActions || newTextSize(doubt.turns) <= longest) &&
           (!endsInQuestionMark(answer) || answer.contains(sentenceEnd));
}

bool isLocal(const AIService& service)
{
    return OwnComputers::isOwnModel(service.provider(), service.model());
}

/// People also ask for actions while actions are turned off, but too rarely to pay a provider for checking each answer.
bool isWorthChecking(const ChatConversation& conversation)
{
    return ChatActions::areOffered(conversation) || ChatActions::canBeOffered(conversation) ||
           isLocal(*CurrentAIService::shared().get());
}

/// The prompt that led to the answer, and the answer. A local model still has that prompt in its cache. A provider in
/// the cloud charges for everything that it reads again, so it doesn't get the user's files and the available actions.
QString conversationSoFar(const Doubt& doubt, const AIService& service)
{
    if (isLocal(service))
        return doubt.prompt + u"\n\nAnswer: "_s + doubt.turns.last().content;
    QList<ChatMessage> turns = doubt.turns;
    for (ChatMessage& turn : turns)
        turn.attachments.clear();
    return ChatPrompt::followUp(turns);
}

/// The beginning of the question, to tell the model which question is meant.
QString beginningOf(const ChatMessage& question)
{
    return shortened(ChatPrompt::parseStoredUserMessage(question.content).text.simplified(), 200);
}

/// Whether the user hasn't asked another question since this answer.
bool isLatest(const Doubt& doubt)
{
    return doubt.conversation->lastQuestion().timestamp == questionOf(doubt).timestamp;
}

/// Whether the model says that the user expects an action.
Task<bool> isActionExpected(Doubt doubt, std::stop_token stop)
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    // The answer contains a secret, so the user would be asked whether to send it.
    if (!isLocal(*service) && !(co_await secretsIn(doubt.turns.last().content)).isEmpty())
        co_return false;
    FormattingContext context = ChatPrompt::context();
    context.maxAnswerLength = 30;
    context.benefitsFromReasoning = false;
    const bool hasTools = ChatActions::areOffered({.isConversationalOnly = true});
    const QString question = uR"(

Question: When I wrote "%1," did I want something done or looked up in my email or calendar%2, or to be reminded? If so, reply with only the word %3. If I wanted anything else, such as an answer or a text, reply with only OK.)"_s
                                 .arg(beginningOf(questionOf(doubt)), hasTools ? u" or with a tool"_s : QString(),
                                      spelling(ReplyKeyword::action));
    const AIReply reply = co_await service->reply(conversationSoFar(doubt, *service) + question, context, stop);
    // Small models may repeat the question, including the keyword, or answer it again after the keyword. So the keyword
    // only counts if there's hardly anything else in the first line.
    const QString firstLine = ChatPrompt::answerIn(reply.text).section(u'\n', 0, 0);
    co_return firstLine.size() <= 20 && replyKeywordIn(firstLine, {ReplyKeyword::action});
}

/// Asks the model for the action that it has only claimed. If the user has asked something else since, the model reads
/// that, too: they may have repeated the request, or changed their mind.
Task<QList<ActionRequest>> expectedActions(Doubt doubt, std::stop_token stop)
{
    const ChatMessage& asked = questionOf(doubt);
    const QList<ChatMessage> turns = isLatest(doubt) ? doubt.turns : doubt.conversation->messages;
    const QString reason = isLatest(doubt) ? u"That answer didn't do anything. "_s : QString();
    if (const std::optional<ActionRequest> command = ChatActions::directIntent(asked.content))
        co_return {*command};
    const ChatConversation offering{.isConversationalOnly = false};
    const ChatMessage reminder{
        .role = Role::user,
        .content = reason + u"Reply with only the JSON of the action that I want with \"%1\""_s.arg(beginningOf(asked)),
        .asksForAction = true};
    const QString prompt = ChatActions::offer(offering) +
                           ChatPrompt::followUp(turns + QList{reminder},
                                                ChatActions::currentTime(offering) + ChatActions::example(reminder));
    FormattingContext context = ChatPrompt::context();
    context.maxAnswerLength = 1000;
    context.benefitsFromReasoning = false;
    context.isJson = true;
    const AIReply reply = co_await CurrentAIService::shared().get()->reply(prompt, context, stop);
    QList<ActionRequest> actions =
        ActionPromptBuilder::parseActionRequests(ChatPrompt::answerIn(reply.text), ChatPrompt::textNotFromModel(turns));
    for (ActionRequest& action : actions) {
        action.mayBeUnwanted = !asked.asksForAction;
        action.doubts = {qtTrId("chat.maybeWanted").arg(beginningOf(asked))};
    }
    co_return actions;
}

/// Whether two actions may come from the same request. One may have more details, and a model words the texts of an
/// email differently each time.
bool mayBeSame(const ActionParameters& one, const ActionParameters& other)
{
    bool haveSameDetail = false;
    for (const auto& [key, value] : one.asKeyValueRange()) {
        if (key == u"subject" || key == u"body" || !other.contains(key))
            continue;
        if (other[key] != value)
            return false;
        haveSameDetail = true;
    }
    return haveSameDetail;
}

/// Whether a later question has already led to this action: "Write Anna a note" – "Great, send it".
bool isSettled(const ActionRequest& action, const Doubt& doubt)
{
    const auto isRecipient = [&](const QString& address) {
        return MailRequest::isMentioned(address, action.parameters.value(u"to"_s));
    };
    return std::ranges::any_of(doubt.conversation->actions, [&](const ProposedAction& later) {
        const ActionRequest& other = later.request;
        return other.createdAt > questionOf(doubt).timestamp && other.provider == action.provider &&
               other.actionType == action.actionType &&
               (std::ranges::any_of(later.recipients, isRecipient) || mayBeSame(other.parameters, action.parameters));
    });
}

/// Whether the chat has already said that nothing was done, after a later question.
bool isKnownToBeUndone(const Doubt& doubt)
{
    return std::ranges::any_of(doubt.conversation->messages, [&](const ChatMessage& message) {
        return message.timestamp > questionOf(doubt).timestamp && message.content == qtTrId("chat.onlyAnswered");
    });
}

/// Says that nothing was done. The model may be wrong about what the user wanted, so the text also has to fit below the
/// right answer to a question.
ChatOutcome onlyAnswered(const Doubt& doubt)
{
    const ChatMessage& question = questionOf(doubt);
    ChatMessage message{
        .role = Role::outcome, .content = qtTrId("chat.onlyAnswered"), .forModel = u"Nothing was done."_s};
    if (ChatActions::isAnyDisabled())
        message.requestToSetUp = question.content;
    if (!isLatest(doubt)) {
        message.content = ChatActions::outcomeOfEarlier(question.content, message.content);
        message.forModel = u"Nothing was done for \"%1.\""_s.arg(beginningOf(question));
    }
    return {.messages = {message}, .hasFailed = true};
}

ChatOutcome outcomeOf(const QList<ActionRequest>& actions)
{
    ChatMessage status = ChatActions::statusOf(actions.first());
    for (const ActionRequest& action : actions.sliced(1))
        status.forModel += u"\n\n"_s + ActionPromptBuilder::actionBlock(action);
    return {.messages = {status}, .actions = actions};
}

Task<std::optional<ChatOutcome>> resolve(Doubt doubt, bool mayPropose, std::stop_token stop)
{
    ChatConversation& conversation = *doubt.conversation;
    QList<ActionRequest> actions;
    bool shouldAct = false;
    try {
        shouldAct = co_await isActionExpected(doubt, stop);
        if (shouldAct && mayPropose && !stop.stop_requested()) {
            if (ChatActions::canBeOffered(conversation))
                conversation.isConversationalOnly = false;
            if (ChatActions::areOffered(conversation))
                actions = co_await expectedActions(doubt, stop);
        }
    } catch (const AIServiceError& error) {
        if (stop.stop_requested())
            co_return {};
        logLine(u"[Quorin-Action] Couldn't ask for a missing action: %1"_s.arg(name(error.kind)));
    }
    logLine(u"[Quorin-Action] Asked for a missing action: expected=%1, found=%2"_s.arg(shouldAct).arg(actions.size()));
    if (!shouldAct)
        co_return {};
    if (!questionOf(doubt).asksForAction) // "Thanks!"
        actions.removeIf([&](const ActionRequest& action) { return ChatActions::wasDone(action, conversation); });
    if (actions.isEmpty())
        co_return isKnownToBeUndone(doubt) ? std::nullopt : std::optional(onlyAnswered(doubt));
    actions.removeIf([&](const ActionRequest& action) { return isSettled(action, doubt); });
    co_return actions.isEmpty() ? std::nullopt : std::optional(outcomeOf(actions));
}
} // namespace

void MissingActions::consider(const Doubt& doubt)
{
    if (!mayBeClaim(doubt) || !isWorthChecking(*doubt.conversation))
        return;
    m_doubts.append(doubt);
    begin();
}

void MissingActions::forget(const QUuid& conversation)
{
    cancel();
    m_doubts.removeIf([&](const Doubt& doubt) { return doubt.conversation->id == conversation; });
    begin();
}

void MissingActions::pause()
{
    ++m_pauses;
    cancel();
}

void MissingActions::resume()
{
    --m_pauses;
    begin();
}

void MissingActions::holdProposals()
{
    ++m_openActions;
    cancel();
    begin();
}

void MissingActions::allowProposals()
{
    --m_openActions;
    begin();
}

QList<ChatMessage> MissingActions::uncheckedRequests() const
{
    QList<ChatMessage> requests;
    for (const Doubt& doubt : m_doubts) {
        if (questionOf(doubt).asksForAction)
            requests << questionOf(doubt);
    }
    return requests;
}

void MissingActions::cancel()
{
    if (m_running)
        std::exchange(m_running, {})->request_stop();
}

void MissingActions::begin()
{
    if (m_pauses > 0 || m_running || !next())
        return;
    m_running.emplace();
    start(resolveAll(m_running->get_token()), "asking for missing actions");
}

const Doubt* MissingActions::next() const
{
    if (m_doubts.isEmpty() || (m_openActions > 0 && !isLatest(m_doubts.last())))
        return nullptr;
    return &m_doubts.last(); // the user is still reading that answer
}

Task<> MissingActions::resolveAll(std::stop_token stop)
{
    while (next()) {
        const Doubt doubt = *next();
        std::optional<ChatOutcome> outcome = co_await resolve(doubt, m_openActions == 0, stop);
        if (stop.stop_requested())
            co_return;
        m_doubts.removeLast();
        if (!outcome)
            continue;
        if (!isLatest(doubt))
            outcome->earlierQuestion = questionOf(doubt);
        doubt.conversation->messages += outcome->messages;
        Q_EMIT missingActionFound(doubt.conversation, *outcome);
        if (stop.stop_requested())
            co_return;
    }
    m_running.reset();
}
