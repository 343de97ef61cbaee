#include "chat/PendingAnswers.h"

#include "ai/CurrentAIService.h"
#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "chat/ChatActions.h"
#include "chat/ChatPrompt.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

PendingAnswers::~PendingAnswers()
{
    for (const auto& request : std::as_const(m_requests))
        request->stop.request_stop();
}

std::shared_ptr<ChatRequest> PendingAnswers::requestIn(const QUuid& conversation) const
{
    const auto found =
        std::ranges::find(m_requests, conversation, [](const auto& request) { return request->conversation->id; });
    return found == m_requests.end() ? nullptr : *found;
}

void PendingAnswers::ask(ChatRequest request)
{
    const auto pending = std::make_shared<ChatRequest>(std::move(request));
    const ChatMessage question = pending->conversation->messages.last();
    m_requests.append(pending);
    Q_EMIT began(question);
    start(answer(pending), "answering a question in the chat");
}

void PendingAnswers::drop(const QUuid& conversation)
{
    if (const std::shared_ptr<ChatRequest> request = requestIn(conversation)) {
        request->stop.request_stop();
        m_requests.removeOne(request);
    }
}

Task<> PendingAnswers::answer(std::shared_ptr<ChatRequest> request)
{
    const std::stop_token stop = request->stop.get_token();
    const auto grow = [this, stop, request](const QString& piece) {
        if (stop.stop_requested())
            return;
        request->answer += piece;
        Q_EMIT grew(request->conversation, piece);
    };
    try {
        co_await ChatActions::awaitTools(stop);
        const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
        const QList<ChatMessage> messages = request->conversation->messages;
        const QString knowledge =
            co_await ChatPrompt::knowledge(ChatPrompt::textForModel(messages.last()), *service, stop);
        const QString prompt = ChatActions::offer(*request->conversation) + knowledge + ChatPrompt::followUp(messages);
        const QString reply = co_await service->streamAnswer(prompt, ChatPrompt::context(), grow, stop);
        if (!stop.stop_requested())
            finish(request, reply);
    } catch (const AIServiceError& error) {
        if (!stop.stop_requested())
            fail(request, error);
    }
}

void PendingAnswers::finish(const std::shared_ptr<ChatRequest>& request, const QString& reply)
{
    ChatConversation& conversation = *request->conversation;
    const QString question = ChatPrompt::textForModel(conversation.messages.last());
    ChatMessage answer = answerOf(request->modelName, reply);
    const auto action = ChatActions::areAllowed(conversation) ? ChatActions::takeFrom(answer) : std::nullopt;
    conversation.skipsHistory |= action.has_value();
    conversation.messages.append(answer);
    end(request, {.messages = {answer}, .action = action, .isToBeSaved = true});
    if (!request->isDictated)
        start(judgeAnswer(question, answer.content), "judging an answer in the chat");
}

void PendingAnswers::fail(const std::shared_ptr<ChatRequest>& request, const AIServiceError& error)
{
    logLine(u"[Quorin] Follow-up failed: %1"_s.arg(name(error.kind)));
    // The user didn't want to send it. In the conversation it would go out with the next question.
    if (error.kind == AIServiceError::Kind::cancelled)
        return end(request, {.withdrawn = request->conversation->messages.takeLast()});
    const QList<ChatMessage> begun = begunAnswerOf(*request);
    request->conversation->messages += begun;
    const ChatMessage reason{.role = Role::assistant, .content = qtTrId("chat.failed") + u"\n\n"_s + error.message()};
    end(request, {.messages = begun + QList{reason}, .isToBeSaved = !request->isDictated || !begun.isEmpty()});
}

void PendingAnswers::end(const std::shared_ptr<ChatRequest>& request, const ChatOutcome& outcome)
{
    m_requests.removeOne(request);
    Q_EMIT ended(request->conversation, outcome);
}
