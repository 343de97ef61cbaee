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
