#pragma once

#include "chat/ChatMessage.h"

#include <QWidget>

/// A question of the user, at the far side of the conversation, with the names of its files and a button that asks it
/// again.
class QuestionView : public QWidget
{
    Q_OBJECT

public:
    explicit QuestionView(const ChatMessage& question, QWidget* parent = nullptr);

Q_SIGNALS:
    void retryWanted();
};
