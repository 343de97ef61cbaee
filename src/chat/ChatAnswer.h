#pragma once

#include "actions/ActionRequest.h"
#include "chat/ChatMessage.h"

struct AIReply;

/// A model's complete reply, as the chat shows it and acts on it.
struct ChatAnswer
{
    ChatMessage message;
    QList<ActionRequest> actions = {};    ///< what the model proposes
    std::optional<ChatMessage> note = {}; ///< a note below the answer, which no model reads

    /// `readText` is the text that the model got. Actions that the model only quotes from this text don't count.
    static ChatAnswer from(const QString& modelName, const AIReply& reply, bool offersActions,
                           const ChatMessage& question, const QString& readText);

    /// Whether the answer is complete, and neither proposes an action nor asks for one.
    bool isOnlyText() const { return actions.isEmpty() && !note && message.requestToSetUp.isEmpty(); }
};
