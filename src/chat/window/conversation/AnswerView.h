#pragma once

#include "chat/ChatMessage.h"
#include "chat/window/conversation/FlowingWidget.h"

#include <QStringList>
#include <QVBoxLayout>

class TextSelection;

/// What the assistant says, beside its sign.
class AssistantRow : public FlowingWidget<>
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
    /// Without text at first.
    explicit AnswerView(const ChatMessage& answer, QWidget* parent = nullptr);

    /// Adds the next part of the text and lays it out, which takes a moment that nobody notices. False when the answer
    /// is whole.
    bool addPart(int width);

private:
    /// Once all parts are there: screen readers and the Tab key come to what was made last in the end.
    void addFooter();

    const QString m_text;
    QString m_about;
    TextSelection* const m_selection;
    QStringList m_parts; ///< those to come
};
