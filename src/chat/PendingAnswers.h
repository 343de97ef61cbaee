#pragma once

#include "actions/ActionRequest.h"
#include "chat/ChatRequest.h"

#include <QHash>
#include <set>

class AIServiceError;
struct AIReply;

/// What a request has left behind.
struct ChatOutcome
{
    QList<ChatMessage> messages = {};          ///< to be shown; the last one may tell what went wrong
    std::optional<ChatMessage> withdrawn = {}; ///< a question that wasn't sent, and is no longer in its conversation
    QList<ActionRequest> actions = {};         ///< what the answer proposes
    bool hasFailed = false;                    ///< at least in part
    bool missesAction = false;                 ///< the question asks for one that the model can't propose
};

/// The answers on their way, at most one for a conversation. Each is added to the conversation in which it was asked
/// for. What is on the screen and what is kept is for its owner to know.
class PendingAnswers : public QObject
{
    Q_OBJECT

public:
    /// Stops them all.
    ~PendingAnswers() override;

    /// Asks the model about the last message of the request's conversation. `unwanted` ends that as the user does.
    void ask(ChatRequest request, std::stop_token unwanted = {});
    /// The one that says the same, where it may lead to an action. Somebody who sees nothing happen asks again.
    std::shared_ptr<ChatRequest> requestLike(const ChatMessage& question) const;
    /// From now on this ends the request, too.
    void endWith(ChatRequest& request, std::stop_token unwanted);
    /// Ends the answer to this conversation. What there is of it stays.
    void end(const QUuid& conversation);
    /// Adds the outcome of an action to a conversation: behind the answer on its way, whose model hasn't read it.
    void addOutcome(ChatConversation& conversation, const ChatMessage& outcome);
    /// Stops the request of this conversation, without a signal.
    void drop(const QUuid& conversation);

    /// Null when it has none.
    std::shared_ptr<ChatRequest> requestIn(const QUuid& conversation) const;
    const QList<std::shared_ptr<ChatRequest>>& requests() const { return m_requests; }

Q_SIGNALS:
    void began(const ChatMessage& question);
    /// The last question's model doesn't read all earlier files.
    void filesLeftOut(const std::shared_ptr<ChatConversation>& conversation, const QStringList& files);
    void grew(const std::shared_ptr<ChatConversation>& conversation, const QString& piece);
    /// What had come of the answer is void.
    void restarted(const std::shared_ptr<ChatConversation>& conversation);
    void ended(const std::shared_ptr<ChatConversation>& conversation, const ChatOutcome& outcome);

private:
    Task<> answer(std::shared_ptr<ChatRequest> request);
    void noteFilesOutside(const QList<ChatMessage>& turns, const std::shared_ptr<ChatConversation>& conversation);
    Task<AIReply> replyTo(std::shared_ptr<ChatRequest> request);
    void restart(ChatRequest& request);
    void finish(const std::shared_ptr<ChatRequest>& request, const AIReply& reply);
    void fail(const std::shared_ptr<ChatRequest>& request, const AIServiceError& error);
    void end(const std::shared_ptr<ChatRequest>& request, const ChatOutcome& outcome);

    QList<std::shared_ptr<ChatRequest>> m_requests;
    /// Of conversations that have become too long for a model: the turns that it no longer reads.
    QHash<std::pair<QUuid, QString>, std::set<std::pair<QDateTime, ChatMessage::Role>>> m_unread;
};
