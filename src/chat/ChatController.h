#pragma once

#include "chat/ChatAttachment.h"
#include "chat/ChatConversation.h"

#include <QObject>

/// The chat without its window: the conversation that the user has before them, and the answers on their way. Each
/// answer belongs to the conversation in which it was asked for, whichever is on the screen when it comes.
class ChatController : public QObject
{
    Q_OBJECT

public:
    static ChatController& shared();

    /// The one on the screen. Without messages it is new, and stored with its first answer.
    const ChatConversation& conversation() const;
    /// Whether an answer to it is on its way, and what has come of it.
    bool isBusy() const;
    QString pendingAnswer() const;

    void handleFollowUp(const QString& question, const QList<ChatAttachment>& attachments = {});

    /// Begins a conversation with a finished answer. One that skips the history is never stored.
    void showChat(const QString& question, const QString& response, bool skipHistory = false);
    /// Adds a message that isn't part of the conversation for the model.
    void showFollowUpStatus(const QString& status);
    void showNewChat();
    void loadConversation(const QUuid& id);
    void deleteConversation(const QUuid& id);

    /// The name of the model that answers now, as people know it.
    static QString currentModelName();

Q_SIGNALS:
    /// Another conversation is on the screen, or none of it is left: everything is to be shown anew.
    void conversationChanged();
    void messageAdded(const ChatMessage& message);
    /// What has come of the answer to the conversation on the screen since the last time.
    void answerGrew(const QString& piece);
    /// An answer is on its way, or no longer: what came of it follows as messages, the last of which tells of a failure.
    void busyChanged();
    /// The chat is to be brought to the front.
    void windowWanted();
};
