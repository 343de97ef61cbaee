#include "chat/ChatController.h"

#include "chat/ChatTitle.h"

#include <algorithm>

using Role = ChatMessage::Role;

ChatController& ChatController::shared()
{
    static auto* const instance = new ChatController;
    return *instance;
}

ChatController::ChatController(ChatHistoryStore& history) : m_history(&history) {}

ChatController::~ChatController()
{
    for (const auto& request : std::as_const(m_requests))
        request->stop.request_stop();
}

std::shared_ptr<ChatRequest> ChatController::requestIn(const QUuid& conversation) const
{
    const auto found =
        std::ranges::find(m_requests, conversation, [](const auto& request) { return request->conversation->id; });
    return found == m_requests.end() ? nullptr : *found;
}

QString ChatController::pendingAnswer() const
{
    const std::shared_ptr<ChatRequest> request = requestIn(m_conversation->id);
    return request ? request->answer : QString();
}

void ChatController::append(const QList<ChatMessage>& messages)
{
    for (const ChatMessage& message : messages) {
        m_conversation->messages.append(message);
        Q_EMIT messageAdded(message);
    }
}

void ChatController::save(const ChatConversation& conversation)
{
    if (conversation.skipsHistory)
        return;
    store(conversation);
    start(ChatTitle::generate(conversation.id, &history()), "naming a conversation");
}

void ChatController::store(const ChatConversation& conversation)
{
    if (conversation.skipsHistory)
        return;
    // The title may have come meanwhile.
    ChatConversation stored = history().find(conversation.id).value_or(ChatConversation{.id = conversation.id});
    stored.messages = conversation.messages;
    stored.messages.removeIf(std::mem_fn(&ChatMessage::isUnasked));
    stored.updatedAt = QDateTime::currentDateTimeUtc();
    history().save(stored);
}

void ChatController::storeUnanswered()
{
    for (const auto& request : std::as_const(m_requests)) {
        if (!request->isDictated)
            store(*request->conversation);
    }
}

void ChatController::open(std::shared_ptr<ChatConversation> conversation)
{
    m_conversation = std::move(conversation);
    Q_EMIT conversationChanged();
}

Task<> ChatController::showUnasked(QString question, QString response, std::stop_token stop)
{
    const bool wasBusy = isBusy();
    while (isBusy()) {
        co_await happened(this, &ChatController::busyChanged, 1s, stop); // opening another conversation sends none
        if (stop.stop_requested())
            co_return;
    }
    const QList<ChatMessage> exchange{{.role = Role::user, .content = question, .isUnasked = true},
                                      {.role = Role::assistant, .content = response, .isUnasked = true}};
    const ChatConversation& shown = *m_conversation;
    const auto isStoredWhole = [&] {
        return !shown.skipsHistory && std::ranges::none_of(shown.messages, &ChatMessage::isUnasked) &&
               history().find(shown.id);
    };
    if (!shown.messages.isEmpty() && (wasBusy || !isStoredWhole())) {
        append(exchange);
    } else {
        m_conversation = std::make_shared<ChatConversation>(
            ChatConversation{.messages = exchange, .skipsHistory = true, .isConversationalOnly = false});
        Q_EMIT conversationReplaced();
    }
    Q_EMIT windowWantedUnasked();
}

void ChatController::showFollowUpStatus(const QString& status)
{
    Q_EMIT windowWanted();
    Q_EMIT messageAdded({.role = Role::assistant, .content = status});
}

void ChatController::showNewChat()
{
    Q_EMIT conversationLeft(m_conversation->messages);
    open(std::make_shared<ChatConversation>());
    Q_EMIT windowWanted();
}

void ChatController::loadConversation(const QUuid& id)
{
    if (const std::shared_ptr<ChatRequest> request = requestIn(id))
        open(request->conversation);
    else if (const std::optional<ChatConversation> stored = history().find(id))
        open(std::make_shared<ChatConversation>(*stored));
}

void ChatController::deleteConversation(const QUuid& id)
{
    if (!history().remove(id))
        return;
    if (const std::shared_ptr<ChatRequest> request = requestIn(id)) {
        request->stop.request_stop();
        m_requests.removeOne(request);
    }
    if (m_conversation->id == id)
        open(std::make_shared<ChatConversation>(
            ChatConversation{.isConversationalOnly = m_conversation->isConversationalOnly}));
}
