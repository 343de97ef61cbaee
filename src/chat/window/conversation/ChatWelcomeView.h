#pragma once

#include "ui/labels/EmptyStateView.h"

/// What an empty conversation shows.
class ChatWelcomeView : public EmptyStateView
{
public:
    ChatWelcomeView()
        : EmptyStateView(Symbol::assistant, qtTrId("chat.startConversation"), qtTrId("chat.askAnything"),
                         Theme::Text::title)
    {
    }
};
