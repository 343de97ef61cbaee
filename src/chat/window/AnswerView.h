#pragma once

#include "chat/ChatMessage.h"

#include <QVBoxLayout>
#include <QWidget>

/// What the assistant says, beside its sign.
class AssistantRow : public QWidget
{
    Q_OBJECT

public:
    explicit AssistantRow(QWidget* parent = nullptr);

protected:
    QVBoxLayout* m_column;
};

/// A finished answer, with who gave it and when, and a button that copies it.
class AnswerView : public AssistantRow
{
    Q_OBJECT

public:
    explicit AnswerView(const ChatMessage& answer, QWidget* parent = nullptr);
};
