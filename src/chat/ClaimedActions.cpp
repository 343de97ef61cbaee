#include "chat/ClaimedActions.h"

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
using Answer = ClaimedActions::Answer;

namespace {
/// The question that led to the answer.
const ChatMessage& questionOf(const Answer& answer)
{
    return answer.turns[answer.turns.size() - 2];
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
bool mayBeClaim(const Answer& answer)
{
    constexpr qsizetype longest = 300;
    const bool wantsActions = questionOf(answer).asksForAction || !answer.conversation->actions.isEmpty();
    static const QRegularExpression sentenceEnd(uR"([.!。！]\s|\n)"_s);
    const QString& text = answer.turns.last().content;
    return (wantsActions || newTextSize(answer.turns) <= longest) &&
           (!endsInQuestionMark(text) || text.contains(sentenceEnd));
}

/// People also ask for actions while actions are turned off, but too rarely to pay a provider for checking each answer.
bool isWorthChecking(const ChatConversation& conversation)
{
    return ChatActions::areOffered(conversation) || ChatActions::canBeOffered(conversation) ||
           OwnComputers::isOwnModel(*CurrentAIService::shared().get());
}

/// The prompt that led to the answer, and the answer. A local model still has that prompt in its cache. A provider in
/// the cloud charges for everything that it reads again, so it doesn't get the user's files and the available actions.
QString conversationSoFar(const Answer& answer, const AIService& service)
{
    if (OwnComputers::isOwnModel(service))
        return answer.prompt + u"\n\nAnswer: "_s + answer.turns.last().content;
    QList<ChatMessage> turns = answer.turns;
    for (ChatMessage& turn : turns)
        turn.attachments.clear();
    return ChatPrompt::followUp(turns);
}

/// Whether the model says that the user expects an action.
Task<bool> isActionExpected(Answer answer, std::stop_token stop)
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    // The answer contains a secret, so the user would be asked whether to send it.
    if (!OwnComputers::isOwnModel(*service) && !(co_await secretsIn(answer.turns.last().content)).isEmpty())
        co_return false;
    FormattingContext context = ChatPrompt::context();
    context.maxAnswerLength = 30;
    context.benefitsFromReasoning = false;
    const bool hasTools = ChatActions::areOffered({.isConversationalOnly = true});
    const QString asked = ChatPrompt::parseStoredUserMessage(questionOf(answer).content).text.simplified();
    const QString question =
        uR"(

Question: When I wrote "%1," did I want something done or looked up in my email or calendar%2, or to be reminded? If so, reply with only the word %3. If I wanted anything else, such as an answer or a text, reply with only OK.)"_s
            .arg(shortened(asked, 200), hasTools ? u" or with a tool"_s : QString(), spelling(ReplyKeyword::action));
    const AIReply reply = co_await service->reply(conversationSoFar(answer, *service) + question, context, stop);
    // Small models may repeat the question, including the keyword, or answer it again after the keyword. So the keyword
    // only counts if there's hardly anything else in the first line.
    const QString firstLine = ChatPrompt::answerIn(reply.text).section(u'\n', 0, 0);
    co_return firstLine.size() <= 20 && replyKeywordIn(firstLine, {ReplyKeyword::action});
}
} // namespace

void ClaimedActions::check(const Answer& answer)
{
    if (!mayBeClaim(answer) || !isWorthChecking(*answer.conversation))
        return;
    m_latest = answer;
    begin();
}

void ClaimedActions::forget(const QUuid& conversation)
{
    if (!m_latest || m_latest->conversation->id != conversation)
        return;
    m_check.request_stop();
    m_latest.reset();
}

void ClaimedActions::pause()
{
    ++m_pauses;
    m_check.request_stop();
}

void ClaimedActions::resume()
{
    --m_pauses;
    begin();
}

void ClaimedActions::begin()
{
    if (m_pauses > 0 || !m_latest)
        return;
    std::exchange(m_check, {}).request_stop();
    start(ask(*m_latest, m_check.get_token()), "asking whether the user wanted an action");
}

Task<> ClaimedActions::ask(Answer answer, std::stop_token stop)
{
    bool isClaim = false;
    try {
        isClaim = co_await isActionExpected(answer, stop);
    } catch (const AIServiceError& error) {
        logLine(u"[Quorin-Action] Couldn't ask whether the user wanted an action: %1"_s.arg(name(error.kind)));
    }
    if (stop.stop_requested())
        co_return;
    m_latest.reset();
    logLine(u"[Quorin-Action] Asked whether the user wanted an action: %1"_s.arg(isClaim));
    if (!isClaim)
        co_return;
    // The model may be wrong about what the user wanted, so the text also has to fit below the right answer to a
    // question.
    ChatMessage message{
        .role = ChatMessage::Role::outcome, .content = qtTrId("chat.onlyAnswered"), .forModel = u"Nothing was done."_s};
    if (ChatActions::isAnyDisabled())
        message.requestToSetUp = questionOf(answer).content;
    answer.conversation->messages << message;
    Q_EMIT claimFound(answer.conversation, {.messages = {message}, .hasFailed = true});
}
