#pragma once

#include "base/Task.h"
#include "chat/ChatConversation.h"
#include "chat/ChatOutcome.h"

/// Small models sometimes only claim to have done something: "I've sent the email." The latest answer without an action
/// may be such a claim, and only the model can tell. So it's asked in the background whether the user wanted an action.
/// If they did, the chat says that nothing was done.
class ClaimedActions : public QObject
{
    Q_OBJECT

public:
    /// An answer without an action.
    struct Answer
    {
        std::shared_ptr<ChatConversation> conversation;
        QString prompt;           ///< what the model was asked
        QList<ChatMessage> turns; ///< what the model has read, and its answer
    };

    ~ClaimedActions() override { m_check.request_stop(); }

    /// Checks this answer instead of the previous one. Does nothing if it can't be a claim.
    void check(const Answer& answer);
    /// Call this when the user has asked something else in the conversation, or has deleted it.
    void forget(const QUuid& conversation);

    /// Call this while the user is waiting for the model, which may only answer one request at a time. The check starts
    /// over once `resume` has been called as often as `pause`.
    void pause();
    void resume();

Q_SIGNALS:
    /// The user wanted an action, but got only an answer.
    void claimFound(const std::shared_ptr<ChatConversation>& conversation, const ChatOutcome& outcome);

private:
    void begin();
    Task<> ask(Answer answer, std::stop_token stop);

    std::optional<Answer> m_latest;
    std::stop_source m_check;
    int m_pauses = 0;
};
