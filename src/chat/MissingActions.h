#pragma once

#include "base/Task.h"
#include "chat/ChatConversation.h"
#include "chat/ChatOutcome.h"

/// Small models sometimes only claim to have done something: "I've sent the email." Most answers without an action may
/// be such a claim, and only the model can tell. So the model is asked in the background whether the user still
/// expects an action and, if so, which one. The chat doesn't wait for this.
class MissingActions : public QObject
{
    Q_OBJECT

public:
    /// An answer without an action, which may only claim that something was done.
    struct Doubt
    {
        std::shared_ptr<ChatConversation> conversation;
        QString prompt;           ///< what the model was asked
        QList<ChatMessage> turns; ///< what the model has read, and its answer
    };

    ~MissingActions() override { cancel(); }

    /// Call this after an answer without an action. Does nothing if the answer can't be a claim.
    void consider(const Doubt& doubt);
    /// Call this when the conversation was deleted.
    void forget(const QUuid& conversation);

    /// Call this while the user is waiting for the model, which may only answer one request at a time. Cancels the
    /// current check. It's repeated once `resume` has been called as often as `pause`.
    void pause();
    void resume();

    /// Call this while an action may be asking the user something. Until `allowProposals` has been called as often, no
    /// others are proposed: the latest answers are checked, but if one of them was only a claim, the chat just says so.
    void holdProposals();
    void allowProposals();

    /// The questions that certainly asked for an action, and whose answers haven't been checked yet.
    QList<ChatMessage> uncheckedRequests() const;

Q_SIGNALS:
    /// An answer lacked an action that the user wanted. The outcome either proposes that action, or says that nothing
    /// was done.
    void missingActionFound(const std::shared_ptr<ChatConversation>& conversation, const ChatOutcome& outcome);

private:
    void cancel();
    void begin();
    /// The next answer to check. Null if there's none, or if it has to wait for the end of an action, which may be the
    /// one that the user wanted.
    const Doubt* next() const;
    Task<> resolveAll(std::stop_token stop);

    QList<Doubt> m_doubts;
    int m_pauses = 0;
    int m_openActions = 0;
    std::optional<std::stop_source> m_running;
};
