#pragma once

#include "chat/ChatController.h"

/// Opens a stored chat with this question and its answer.
inline void showChat(ChatController& chat, ChatHistoryStore& history, const QString& question, const QString& answer)
{
    const ChatConversation conversation{.messages = {{.role = ChatMessage::Role::user, .content = question},
                                                     {.role = ChatMessage::Role::assistant, .content = answer}}};
    history.save(conversation);
    chat.loadConversation(conversation.id);
}
