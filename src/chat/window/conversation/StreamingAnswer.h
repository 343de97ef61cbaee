#pragma once

#include "base/Task.h"
#include "chat/window/conversation/AnswerView.h"

class StreamingText;
class WaitingLabel;

/// An answer that is still being written. Until there's any text, it says that the answer is on its way.
class StreamingAnswer : public AssistantRow
{
    Q_OBJECT

public:
    /// With `mayPropose`, replaces an action's block with a note that an action is coming.
    explicit StreamingAnswer(bool mayPropose);

    void append(const QString& piece);

private:
    const bool m_mayPropose;
    bool m_hasProposal = false; ///< an action's block has begun
    WaitingLabel* m_waiting;
    StreamingText* m_text;
    /// Limits how often screen readers get the text, because they always get all of it.
    SingleShotTimer m_announceTimer;
};
