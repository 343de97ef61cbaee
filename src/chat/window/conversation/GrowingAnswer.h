#pragma once

#include "chat/window/conversation/AnswerView.h"

#include <QTimer>

class StreamingText;
class WaitingLabel;

/// An answer on its way: first words that it will come, then what has come.
class GrowingAnswer : public AssistantRow
{
    Q_OBJECT

public:
    /// One that may propose an action says so instead of showing the block.
    explicit GrowingAnswer(bool mayPropose, QWidget* parent = nullptr);

    void append(const QString& piece);

private:
    const bool m_mayPropose;
    bool m_proposes = false;
    WaitingLabel* m_waiting;
    StreamingText* m_text;
    QTimer m_telling; ///< gives screen readers the text, which they get as a whole each time
};
