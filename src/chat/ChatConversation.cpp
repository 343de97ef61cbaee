#include "chat/ChatConversation.h"

#include "chat/ChatPrompt.h"
#include "chat/ChatTitle.h"

#include <algorithm>

QString ChatConversation::summary() const
{
    if (aiSummary && !aiSummary->isEmpty())
        return *aiSummary;
    const auto question = std::ranges::find(messages, ChatMessage::Role::user, &ChatMessage::role);
    const QString title = question == messages.end()
                              ? QString()
                              : ChatTitle::fromText(ChatPrompt::parseStoredUserMessage(question->content).text);
    return title.isEmpty() ? qtTrId("chat.untitled") : title;
}

const ChatMessage& ChatConversation::lastQuestion() const
{
    return *std::find_if(messages.rbegin(), messages.rend(),
                         [](const ChatMessage& message) { return message.role == ChatMessage::Role::user; });
}
