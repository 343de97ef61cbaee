#pragma once

#include "chat/ChatMessage.h"
#include "chat/window/conversation/FlowingWidget.h"

#include <QVBoxLayout>

class Label;

/// A message from the assistant, next to its icon.
class AssistantRow : public FlowingWidget<>
{
public:
    AssistantRow();

protected:
    QVBoxLayout* m_column;
};

/// A finished answer, with the model's name, the time, and a Copy button.
class AnswerView : public AssistantRow
{
    Q_OBJECT

public:
    explicit AnswerView(const ChatMessage& answer);

    /// Shows the date as well if the answer isn't from today.
    void updateTime();

Q_SIGNALS:
    /// The user wants to set up what this request needs.
    void setupRequested(const QString& request);

private:
    const QString m_modelName;
    const QDateTime m_time;
    Label* m_about; ///< the model and the time
};
