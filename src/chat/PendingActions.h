#pragma once

#include "actions/ActionResult.h"
#include "base/Task.h"
#include "chat/ChatConversation.h"

/// The actions that questions in the chat led to. The owner shows their results.
class PendingActions : public QObject
{
    Q_OBJECT

public:
    /// Proposes the actions that a question led to, one after another, until one isn't carried out.
    void propose(const std::shared_ptr<ChatConversation>& conversation, const QList<ActionRequest>& actions,
                 const ChatMessage& question);

    /// The user has set up what is allowed. Recent requests that were refused because of missing policies are proposed
    /// again.
    void retryRefused();

Q_SIGNALS:
    void began(const std::shared_ptr<ChatConversation>& conversation);
    /// All actions in an answer were carried out, so the blocks that could have been examples were removed from its
    /// text.
    void answerChanged(const std::shared_ptr<ChatConversation>& conversation);
    void ended(const std::shared_ptr<ChatConversation>& conversation, const ChatMessage& question,
               const ActionResult& result, const ChatMessage& outcome);

private:
    /// The actions that one question led to.
    struct Batch
    {
        std::shared_ptr<ChatConversation> conversation;
        QList<ActionRequest> actions;
        ChatMessage question;
        bool wasRefused = false; ///< because no policy covered the actions yet
    };

    Task<> proposeAll(Batch batch);

    QList<Batch> m_notAllowed; ///< actions that no policy covered, and the ones after them; one entry per question
};
