#include "actions/ActionCoordinator.h"
#include "actions/ActionPromptBuilder.h"
#include "ai/CurrentAIService.h"
#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "chat/ChatActions.h"
#include "chat/ChatController.h"
#include "chat/ChatPrompt.h"

#include <QPointer>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
ChatMessage answerOf(const QString& modelName, const QString& reply)
{
    const QString answer = withoutReasoning(reply);
    return {.role = Role::assistant,
            .content = answer.isEmpty() ? qtTrId("chat.incomplete") : answer,
            .modelName = modelName};
}

ChatMessage statusOf(const ActionRequest& action)
{
    return {.role = Role::assistant, .content = ActionPromptBuilder::statusMessage(action)};
}
} // namespace

void ChatController::handleFollowUp(const QString& question, const QList<ChatAttachment>& attachments)
{
    logLine(u"[Quorin-Action] handleFollowUp called: %1 characters, aiService=%2"_s.arg(
        QString::number(characterCount(question)), info(CurrentAIService::shared().get()->provider()).name));
    if (isBusy())
        return;
    const ChatMessage asked = ChatPrompt::question(question, attachments);
    const bool mayBeCommand = attachments.isEmpty() && ChatActions::areAllowed(*m_conversation);
    const std::optional<ActionRequest> action = mayBeCommand ? ChatActions::directIntent(question) : std::nullopt;
    if (!action)
        return ask(asked, false);

    m_conversation->skipsHistory = true;
    append({asked, statusOf(*action)});
    start(act(m_conversation, *action), "acting on a command in the chat");
}

Task<> ChatController::answerDictated(QString question, std::stop_token stop)
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    if (service->canStream(ChatPrompt::context())) {
        open(std::make_shared<ChatConversation>(ChatConversation{.isConversationalOnly = false}));
        ask({.role = Role::user, .content = question}, true);
        Q_EMIT windowWanted();
        co_return;
    }
    if (const std::optional<ActionRequest> action = ChatActions::directIntent(question))
        co_return begin(question, statusOf(*action), true, action);
    try {
        const QString knowledge = co_await ChatPrompt::knowledge(question, *service, stop);
        const QString prompt = ChatActions::offerForDictation() + knowledge + ChatPrompt::dictated(question);
        const QString reply = co_await service->formatText(prompt, ChatPrompt::context(), stop);
        if (stop.stop_requested())
            co_return;
        ChatMessage answer = answerOf(currentModelName(), reply);
        const std::optional<ActionRequest> action = ChatActions::takeFrom(answer);
        begin(question, answer, action.has_value(), action);
    } catch (const AIServiceError& error) {
        if (error.kind != AIServiceError::Kind::cancelled)
            logLine(u"[Quorin] Chat failed: %1"_s.arg(name(error.kind)));
    }
}

void ChatController::showChat(const QString& question, const QString& response, bool skipHistory)
{
    begin(question, answerOf(currentModelName(), response), skipHistory);
}

void ChatController::begin(const QString& question, const ChatMessage& answer, bool skipHistory,
                           const std::optional<ActionRequest>& action)
{
    open(std::make_shared<ChatConversation>(
        ChatConversation{.messages = {{.role = Role::user, .content = question}, answer},
                         .skipsHistory = skipHistory,
                         .isConversationalOnly = false}));
    save(*m_conversation);
    Q_EMIT windowWanted();
    if (action)
        start(act(m_conversation, *action), "acting on a dictated request");
}

void ChatController::ask(const ChatMessage& question, bool isDictated)
{
    m_conversation->messages.append(question);
    m_requests.append(std::make_shared<ChatRequest>(m_conversation, isDictated, currentModelName()));
    Q_EMIT messageAdded(question);
    Q_EMIT busyChanged();
    start(answer(m_requests.last()), "answering a question in the chat");
}

Task<> ChatController::answer(std::shared_ptr<ChatRequest> request)
{
    const std::stop_token stop = request->stop.get_token();
    const auto grew = [this, stop, request](const QString& piece) {
        if (stop.stop_requested())
            return;
        request->answer += piece;
        if (request->conversation == m_conversation)
            Q_EMIT answerGrew(piece);
    };
    try {
        const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
        const QList<ChatMessage> messages = request->conversation->messages;
        const QString knowledge = co_await ChatPrompt::knowledge(messages.last().textForModel(), *service, stop);
        const QString prompt = ChatActions::offer(*request->conversation) + knowledge + ChatPrompt::followUp(messages);
        const QString reply = co_await service->streamAnswer(prompt, ChatPrompt::context(), grew, stop);
        if (!stop.stop_requested())
            finish(request, reply);
    } catch (const AIServiceError& error) {
        if (!stop.stop_requested())
            fail(request, error);
    }
}

void ChatController::finish(const std::shared_ptr<ChatRequest>& request, const QString& reply)
{
    ChatConversation& conversation = *request->conversation;
    const QString question = conversation.messages.last().textForModel();
    ChatMessage answer = answerOf(request->modelName, reply);
    const auto action = ChatActions::areAllowed(conversation) ? ChatActions::takeFrom(answer) : std::nullopt;
    conversation.skipsHistory |= action.has_value();
    conversation.messages.append(answer);
    end(request, {answer});
    save(conversation);
    if (action)
        start(act(request->conversation, *action), "acting on an answer in the chat");
    if (!request->isDictated)
        start(judgeAnswer(question, answer.content), "judging an answer in the chat");
}

void ChatController::fail(const std::shared_ptr<ChatRequest>& request, const AIServiceError& error)
{
    logLine(u"[Quorin] Follow-up failed: %1"_s.arg(name(error.kind)));
    // The user didn't want to send it. In the conversation it would go out with the next question.
    if (error.kind == AIServiceError::Kind::cancelled) {
        const ChatMessage question = request->conversation->messages.takeLast();
        end(request, {});
        if (request->conversation == m_conversation)
            Q_EMIT questionWithdrawn(question);
        return;
    }
    QList<ChatMessage> outcome;
    if (const QString begun = withoutReasoning(request->answer); !begun.isEmpty())
        outcome.append({.role = Role::assistant, .content = begun, .modelName = request->modelName});
    outcome.append({.role = Role::assistant, .content = qtTrId("chat.failed") + u"\n\n"_s + error.message()});
    end(request, outcome);
    if (!request->isDictated)
        save(*request->conversation);
}

void ChatController::end(const std::shared_ptr<ChatRequest>& request, const QList<ChatMessage>& outcome)
{
    m_requests.removeOne(request);
    if (request->conversation != m_conversation)
        return;
    Q_EMIT busyChanged();
    for (const ChatMessage& message : outcome)
        Q_EMIT messageAdded(message);
}

Task<> ChatController::act(std::shared_ptr<ChatConversation> conversation, ActionRequest action)
{
    const QPointer<ChatController> self(this);
    const QString question = conversation->messages.at(conversation->messages.size() - 2).content;
    const QString outcome = (co_await ActionCoordinator::shared().propose(action)).displayMessage();
    if (!self)
        co_return;
    // A conversation with an action isn't stored: who has left it can't go back to see the outcome.
    const QString about = qtTrId("chat.outcomeOf").arg(firstCharacters(question.simplified(), 100));
    showFollowUpStatus(conversation == m_conversation ? outcome : about + u"\n\n"_s + outcome);
}

QString ChatController::currentModelName()
{
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    if (service->provider() != AIProvider::ollama)
        return info(service->provider()).displayName.toString();
    return service->model().isEmpty() ? u"Ollama"_s : service->model();
}
