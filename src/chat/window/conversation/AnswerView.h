#pragma once

#include "chat/ChatMessage.h"
#include "chat/window/conversation/FlowingWidget.h"

#include <QStringList>
#include <QVBoxLayout>

class Label;
class TextSelection;

/// A message from the assistant, next to its icon.
class AssistantRow : public FlowingWidget<>
{
    Q_OBJECT

public:
    explicit AssistantRow(QWidget* parent = nullptr);

protected:
    QVBoxLayout* m_column;
};

/// A finished answer, with the model's name, the time, and a Copy button.
class AnswerView : public AssistantRow
{
    Q_OBJECT

public:
    /// The text is added later, by `addPart`.
    explicit AnswerView(const ChatMessage& answer, QWidget* parent = nullptr);

    /// Adds the next part of the text. Each part is small enough to be laid out without a noticeable delay. Returns
    /// false when the answer is complete.
    bool addPart(int width);
    /// Shows the date as well if the answer isn't from today.
    void updateTime();

Q_SIGNALS:
    /// The user wants to set up what this request needs.
    void setupRequested(const QString& request);

private:
    /// Call this after the last part, because screen readers and the Tab key follow the order in which widgets were
    /// created.
    void addFooter();

    const QString m_text;
    const QString m_modelName;
    const QDateTime m_time;
    const QString m_requestToSetUp;
    const bool m_lacksKnowledge;
    Label* m_about = nullptr; ///< the model and the time
    TextSelection* const m_selection;
    QStringList m_parts; ///< the parts of the text that aren't shown yet
};
