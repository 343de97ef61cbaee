#pragma once

#include "ui/labels/EmptyStateView.h"

/// Shown if a conversation is empty.
class ChatWelcomeView : public EmptyStateView
{
public:
    ChatWelcomeView()
        : EmptyStateView(Symbol::assistant, qtTrId("chat.startConversation"), qtTrId("chat.askAnything"),
                         Theme::Text::title)
    {
    }
};
