/*
 * Gets the model's answers to questions in the chat, each in its own coroutine, and reports them
 * through signals. ask() adds a request to m_requests and pauses m_claimed; answer() gets the
 * reply through replyTo() and passes it to finish(), or an error to fail(). These lead to the
 * end() that takes a request, which removes it and resumes m_claimed. While a request runs, its
 * question has to stay the last message of the conversation, because several steps read or change
 * it there.
 */
#include "chat/PendingAnswers.h"

#include "actions/ActionPromptBuilder.h"
#include "ai/CurrentAIService.h"
#include "ai/FirstModel.h"
#include "ai/prompts/ReplyKeyword.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "chat/ChatActions.h"
#include "chat/ChatAnswer.h"
#include "chat/ChatPrompt.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
/// Ignores punctuation, because speech recognition may add different commas when somebody repeats a sentence.
QString withoutMarks(const QString& text)
{
    // Letters and digits of any script stay, and each run of other characters becomes one space,
    // so "Yes, at 10!" and "yes at 10" are the same.
    static const QRegularExpression marks(uR"([^\p{L}\p{N}]+)"_s);
    return caseFolded(text).replace(marks, u" "_s).trimmed();
}

/// Small models sometimes reply with only the keyword for an action that they could propose. An example helps them.
bool lacksExample(const ChatRequest& request, const QString& reply)
{
    return request.offersActions && !ChatActions::isAnyDisabled() &&
           !request.conversation->messages.last().asksForAction &&
           !ActionPromptBuilder::hasStartedAction(reply, reply.size());
}
} // namespace

PendingAnswers::PendingAnswers()
{
    connect(&m_claimed, &ClaimedActions::claimFound, this, &PendingAnswers::ended);
}

PendingAnswers::~PendingAnswers()
{
    // The coroutines share ownership of their requests, so deleting the list alone wouldn't end
    // them.
    for (const auto& request : std::as_const(m_requests))
        request->stop.request_stop();
}

std::shared_ptr<ChatRequest> PendingAnswers::requestIn(const QUuid& conversation) const
{
    const auto found =
        std::ranges::find(m_requests, conversation, [](const auto& request) { return request->conversation->id; });
    return found == m_requests.end() ? nullptr : *found;
}

std::shared_ptr<ChatRequest> PendingAnswers::similarRequest(const ChatMessage& question) const
{
    const auto isSame = [&](const std::shared_ptr<ChatRequest>& request) {
        const ChatConversation& conversation = *request->conversation;
        const ChatMessage& lastQuestion = conversation.lastQuestion();
        const bool mayAct = !conversation.isConversationalOnly || ChatActions::canBeOffered(conversation);
        return mayAct && lastQuestion.attachments == question.attachments &&
               withoutMarks(lastQuestion.content) == withoutMarks(question.content);
    };
    const auto found = std::ranges::find_if(m_requests, isSame);
    return found == m_requests.end() ? nullptr : *found;
}

void PendingAnswers::addStopToken(ChatRequest& request, std::stop_token unwanted)
{
    // The callback only captures the ID. A shared pointer would keep the request alive through its
    // own callback.
    request.stopCallbacks.emplace_front(std::move(unwanted), [this, conversation = request.conversation->id] {
        const QUuid ended = conversation; // a copy, because the original may be deleted along with the request
        end(ended);
    });
}

void PendingAnswers::ask(ChatRequest request, std::stop_token unwanted)
{
    const auto pending = std::make_shared<ChatRequest>(std::move(request));
    addStopToken(*pending, std::move(unwanted));
    const ChatMessage question = pending->conversation->messages.last();
    // The request has to be in the list, and m_claimed paused, before answer() starts, because
    // end() undoes both. Emitting began() first also puts it ahead of any piece of the answer.
    m_requests.append(pending);
    m_claimed.pause();
    Q_EMIT began(question);
    start(answer(pending), "answering a question in the chat");
}

void PendingAnswers::end(const QUuid& conversation)
{
    const std::shared_ptr<ChatRequest> request = requestIn(conversation);
    if (!request)
        return;
    // Stopped first, so that extend in replyTo() adds nothing more and answer() doesn't finish the
    // request a second time.
    request->stop.request_stop();
    const QList<ChatMessage> partial = partialAnswer(*request);
    request->conversation->messages += partial;
    end(request, {.messages = partial});
}

void PendingAnswers::addOutcome(ChatConversation& conversation, const ChatMessage& outcome)
{
    // An outcome waits in the request until the answer is complete. Appended right away, it would
    // take the question's place as the last message, and fail() would withdraw the wrong one.
    const std::shared_ptr<ChatRequest> request = requestIn(conversation.id);
    (request ? request->outcomes : conversation.messages).append(outcome);
}

void PendingAnswers::drop(const QUuid& conversation)
{
    if (const std::shared_ptr<ChatRequest> request = requestIn(conversation)) {
        request->stop.request_stop();
        m_requests.removeOne(request);
        // Makes up for the pause in ask(), since end() isn't called here.
        m_claimed.resume();
    }
    m_claimed.forget(conversation);
}

Task<> PendingAnswers::answer(std::shared_ptr<ChatRequest> request)
{
    const std::stop_token stop = request->stop.get_token();
    std::optional<AIServiceError> error;
    try {
        AIReply reply = co_await replyTo(request);
        ChatConversation& conversation = *request->conversation;
        // A reply that only signals the need for an action is discarded, and the question is asked
        // again with isConversationalOnly turned off. This happens at most once, since the second
        // reply goes straight to finish().
        if (!stop.stop_requested() && onlyNeedsAction(reply) &&
            (ChatActions::canBeOffered(conversation) || lacksExample(*request, reply.text))) {
            conversation.isConversationalOnly = false;
            restart(*request);
            ChatMessage& question = conversation.messages.last();
            question.asksForAction = true;
            const auto command =
                question.attachments.isEmpty() ? ChatActions::directIntent(question.content) : std::nullopt;
            if (command) {
                // question refers into the message list, so it mustn't be used after this append.
                conversation.messages.append(ChatActions::statusOf(*command));
                co_return end(request, {.messages = {conversation.messages.last()}, .actions = {*command}});
            }
            reply = co_await replyTo(request);
        }
        if (!stop.stop_requested())
            finish(request, reply);
    } catch (const AIServiceError& failure) {
        // Copied, because co_await isn't allowed in a catch block and FirstModel is awaited below.
        error.emplace(failure);
    }
    // After a stop, the request has already been ended or dropped, so its error isn't shown.
    if (!error || stop.stop_requested())
        co_return;
    if (co_await FirstModel::offerIfMissing(error->kind, {}, stop))
        error.emplace(AIServiceError::Kind::missing, qtTrId("aiService.unavailable"));
    if (!stop.stop_requested())
        fail(request, *error);
}

void PendingAnswers::reportOmittedFiles(const QList<ChatMessage>& turns,
                                        const std::shared_ptr<ChatConversation>& conversation)
{
    const QStringList files = ChatPrompt::filesNotIn(turns, ChatPrompt::turnsFor(conversation->messages));
    if (files.isEmpty())
        return;
    conversation->messages.last().unreadFiles = files;
    Q_EMIT filesOmitted(conversation, files);
}

Task<AIReply> PendingAnswers::replyTo(std::shared_ptr<ChatRequest> request)
{
    const std::stop_token stop = request->stop.get_token();
    const auto extend = [this, stop, request](const QString& piece) {
        if (stop.stop_requested())
            return;
        const QString latest = request->heldBackText + piece;
        // What may be the start of a keyword waits for the next piece. If latest has 10 characters
        // and 7 are visible, those 7 are sent on, and the other 3 are put in front of the next
        // piece.
        const qsizetype visibleSize = sizeWithoutKeyword(latest);
        request->heldBackText = latest.sliced(visibleSize);
        if (visibleSize == 0)
            return;
        request->answer += latest.first(visibleSize);
        Q_EMIT extended(request->conversation, latest.first(visibleSize));
    };
    co_await ChatActions::awaitTools(stop);
    // Kept for all attempts, so that the key in memory still fits if another model is chosen
    // meanwhile.
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    QList<ChatMessage> turns = ChatPrompt::turnsFor(request->conversation->messages);
    const std::pair memory(request->conversation->id, service->model());
    // Turns that were dropped for this model before are left out from the start, which saves a
    // prompt that would probably be refused again. Another model has its own entry and gets them.
    turns.removeIf([unread = m_unreadTurns.value(memory)](const ChatMessage& turn) {
        return unread.contains({turn.timestamp, turn.role});
    });
    reportOmittedFiles(turns, request->conversation);

    const QString offer = ChatActions::offer(*request->conversation);
    request->offersActions = ChatActions::areOffered(*request->conversation);
    const QString time = ChatActions::currentTime(*request->conversation);
    const QString instruction = ChatActions::instruction(*request->conversation);
    const QString example = request->offersActions ? ChatActions::example(turns.last()) : QString();
    auto [knowledge, lacksKnowledge] = co_await ChatPrompt::knowledge(ChatPrompt::subjects(turns), *service, stop);
    request->knowledge = knowledge;
    // Each prompt that was too large is shortened: the oldest turns go first, and the knowledge
    // only when one turn is left. With one turn and no knowledge, the error is passed on, so the
    // loop ends.
    for (;;) {
        try {
            request->prompt = offer + ChatPrompt::followUp(turns, time + request->knowledge + example, instruction);
            AIReply reply = co_await service->streamAnswer(request->prompt, ChatPrompt::context(), extend, stop);
            reply.lacksKnowledge = lacksKnowledge;
            co_return reply;
        } catch (const AIServiceError& error) {
            const bool canBeShorter = turns.size() > 1 || !request->knowledge.isEmpty();
            if (error.kind != AIServiceError::Kind::promptTooLarge || !canBeShorter || stop.stop_requested())
                throw;
        }
        if (turns.size() > 1) {
            const QList<ChatMessage> remainingTurns = ChatPrompt::withoutOldest(turns);
            for (const ChatMessage& turn : std::exchange(turns, remainingTurns)) {
                if (!remainingTurns.contains(turn))
                    m_unreadTurns[memory].insert({turn.timestamp, turn.role});
            }
            reportOmittedFiles(turns, request->conversation);
        } else {
            request->knowledge.clear();
            lacksKnowledge = true;
        }
        // Pieces of the failed attempt may have been shown already, and the next one starts from
        // the beginning.
        restart(*request);
    }
}

void PendingAnswers::restart(ChatRequest& request)
{
    request.answer.clear();
    request.heldBackText.clear();
    Q_EMIT restarted(request.conversation);
}

void PendingAnswers::finish(const std::shared_ptr<ChatRequest>& request, const AIReply& reply)
{
    ChatConversation& conversation = *request->conversation;
    conversation.containsUntrustedText |= !request->knowledge.isEmpty();
    // Read before the answer is appended, so that last() is the question.
    const QList<ChatMessage> turns = ChatPrompt::turnsFor(conversation.messages);
    const QString readText = request->knowledge + u'\n' + ChatPrompt::textNotFromModel(turns);
    const ChatAnswer answer =
        ChatAnswer::from(request->modelName, reply, request->offersActions, turns.last(), readText);
    conversation.messages << answer.message;
    QList<ChatMessage> shown{answer.message};
    if (answer.note)
        shown << *answer.note;
    if (answer.isOnlyText())
        m_claimed.check({request->conversation, request->prompt, turns + QList{answer.message}});
    end(request, {.messages = shown, .actions = answer.actions, .hasFailed = shown.size() > 1});
    if (!answer.message.isStatus)
        start(judgeAnswer(ChatPrompt::lastQuestion(turns), ChatPrompt::subjects(turns), answer.message.content),
              "judging an answer in the chat");
}

void PendingAnswers::fail(const std::shared_ptr<ChatRequest>& request, const AIServiceError& error)
{
    logLine(u"[Quorin] Follow-up failed: %1"_s.arg(name(error.kind)));
    // The user declined to send the question. If it stayed in the conversation, it would be sent with the next one.
    if (error.kind == AIServiceError::Kind::cancelled)
        return end(request, {.withdrawnQuestion = request->conversation->messages.takeLast()});
    const QList<ChatMessage> partial = partialAnswer(*request);
    request->conversation->messages += partial;
    const QString failed = error.kind == AIServiceError::Kind::missing ? QString() : qtTrId("chat.failed") + u"\n\n"_s;
    // The reason is shown but not stored in the conversation, so the model doesn't read it later
    // as one of its answers.
    const ChatMessage reason{.role = Role::assistant, .content = failed + error.message()};
    end(request, {.messages = partial + QList{reason}, .hasFailed = true});
}

void PendingAnswers::end(const std::shared_ptr<ChatRequest>& request, const ChatOutcome& outcome)
{
    // Removed first, so that a slot of ended() no longer finds this request. The caller has to
    // hold its own pointer, because a reference into m_requests would dangle from here on. The
    // outcomes follow the answer, which is already in the conversation.
    m_requests.removeOne(request);
    request->conversation->messages += request->outcomes;
    Q_EMIT ended(request->conversation, outcome);
    m_claimed.resume();
}
