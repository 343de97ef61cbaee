#pragma once

#include "chat/window/AnswerView.h"

class Label;
class StreamingText;

/// An answer on its way: first words that it will come, then what has come.
class GrowingAnswer : public AssistantRow
{
    Q_OBJECT

public:
    explicit GrowingAnswer(QWidget* parent = nullptr);

    void append(const QString& piece);
    QString text() const;

private:
    Label* m_waiting;
    StreamingText* m_text;
};
