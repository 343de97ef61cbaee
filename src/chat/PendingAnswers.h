#pragma once

#include "chat/ChatRequest.h"
#include "chat/ClaimedActions.h"

#include <QHash>
#include <set>

class AIServiceError;
struct AIReply;

/// The answers that are on their way, up to one for each conversation. Each is added to the conversation in which the
/// question was asked. The owner decides what is shown and stored.
class PendingAnswers : public QObject
{
    Q_OBJECT

public:
    PendingAnswers();
    /// Stops all requests.
    ~PendingAnswers() override;

    /// Asks the model about the last message in the request's conversation. `unwanted` cancels the request, as if the
    /// user had canceled it.
    void ask(ChatRequest request, std::stop_token unwanted = {});
    /// Returns a pending request with the same words that may lead to an action, because people ask again if nothing
    /// seems to happen.
    std::shared_ptr<ChatRequest> similarRequest(const ChatMessage& question) const;
    /// From now on, this token also cancels the request.
    void addStopToken(ChatRequest& request, std::stop_token unwanted);
    /// Cancels the answer in this conversation. The text so far stays.
    void end(const QUuid& conversation);
    /// Adds the result of an action to a conversation. If there's a pending answer, the result comes after it, because
    /// the model hasn't read it.
    void addOutcome(ChatConversation& conversation, const ChatMessage& outcome);
    /// Stops this conversation's request without sending a signal.
    void drop(const QUuid& conversation);
    /// The check of the latest answer. Its result is sent with `ended`, too.
    ClaimedActions& claimedActions() { return m_claimed; }

    /// Null if the conversation has no pending request.
    std::shared_ptr<ChatRequest> requestIn(const QUuid& conversation) const;
    const QList<std::shared_ptr<ChatRequest>>& requests() const { return m_requests; }

Q_SIGNALS:
    void began(const ChatMessage& question);
    /// The model won't read these earlier files to answer the last question.
    void filesOmitted(const std::shared_ptr<ChatConversation>& conversation, const QStringList& files);
    void extended(const std::shared_ptr<ChatConversation>& conversation, const QString& piece);
    /// The answer starts over, so discard the text so far.
    void restarted(const std::shared_ptr<ChatConversation>& conversation);
    void ended(const std::shared_ptr<ChatConversation>& conversation, const ChatOutcome& outcome);

private:
    Task<> answer(std::shared_ptr<ChatRequest> request);
    void reportOmittedFiles(const QList<ChatMessage>& turns, const std::shared_ptr<ChatConversation>& conversation);
    Task<AIReply> replyTo(std::shared_ptr<ChatRequest> request);
    void restart(ChatRequest& request);
    void finish(const std::shared_ptr<ChatRequest>& request, const AIReply& reply);
    void fail(const std::shared_ptr<ChatRequest>& request, const AIServiceError& error);
    void end(const std::shared_ptr<ChatRequest>& request, const ChatOutcome& outcome);

    QList<std::shared_ptr<ChatRequest>> m_requests;
    ClaimedActions m_claimed;
    /// For conversations that have become too long for a model: the turns that it no longer reads.
    QHash<std::pair<QUuid, QString>, std::set<std::pair<QDateTime, ChatMessage::Role>>> m_unreadTurns;
};
