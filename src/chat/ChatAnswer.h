#pragma once

#include "actions/ActionRequest.h"
#include "chat/ChatMessage.h"
#include "chat/MissingAction.h"

struct AIReply;

/// A model's complete reply, as the chat shows it and acts on it.
struct ChatAnswer
{
    ChatMessage message;
    QList<ActionRequest> actions = {};       ///< what the model proposes
    std::optional<ChatMessage> note = {};    ///< a note below the answer, which no model reads
    std::optional<ChatMessage> notDone = {}; ///< says that the answer may only claim something
    bool needsAction = false;                ///< the model says that the user wants an action, but it can't propose one

    /// `read` is what the model has read. Actions that it only quotes from there don't count.
    static ChatAnswer from(const QString& modelName, const AIReply& reply, bool offersActions, const QString& read);

    /// Whether the last of these turns probably asks for an action that the answer doesn't have.
    bool lacksAction(const QList<ChatMessage>& turns) const;
    /// Adds what the model has said about the missing action.
    void take(const MissingAction::Found& found, const QList<ChatMessage>& turns);

    /// The messages that belong to the conversation.
    QList<ChatMessage> messages() const;
};

/// Turns a reply into a message, without the reasoning.
ChatMessage answerOf(const QString& modelName, const QString& reply);
