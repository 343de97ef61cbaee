#pragma once

#include "actions/ActionRequest.h"
#include "chat/ChatRequest.h"
#include "chat/MissingAction.h"

#include <QHash>
#include <set>

class AIServiceError;
struct AIReply;

/// The result of a request.
struct ChatOutcome
{
    QList<ChatMessage> messages = {};          ///< to be shown; the last one may say what went wrong
    std::optional<ChatMessage> withdrawn = {}; ///< a question that wasn't sent, and was removed from its conversation
    QList<ActionRequest> actions = {};         ///< the actions that the answer proposes
    bool hasFailed = false;                    ///< the request has failed, at least partly
    bool needsAction = false;                  ///< the question asks for an action that the model can't propose
};

/// The answers that are on their way, up to one for each conversation. Each is added to the conversation in which the
/// question was asked. The owner decides what is shown and stored.
class PendingAnswers : public QObject
{
    Q_OBJECT

public:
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
    Task<> finish(std::shared_ptr<ChatRequest> request, AIReply reply);
    /// Asks the model for an action that it has left out. Meanwhile, the user can read its answer.
    Task<MissingAction::Found> findAction(std::shared_ptr<ChatRequest> request, QString answer, QString read);
    void fail(const std::shared_ptr<ChatRequest>& request, const AIServiceError& error);
    void end(const std::shared_ptr<ChatRequest>& request, const ChatOutcome& outcome);

    QList<std::shared_ptr<ChatRequest>> m_requests;
    /// For conversations that have become too long for a model: the turns that it no longer reads.
    QHash<std::pair<QUuid, QString>, std::set<std::pair<QDateTime, ChatMessage::Role>>> m_unread;
};
