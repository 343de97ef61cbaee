#pragma once

#include "ui/windows/QuestionWindow.h"

/// Asks whether something may run, and answers with it as the user has left it. Closing the window rejects, and so does
/// leaving it alone until its time is over.
template <typename Approved> class ApprovalWindow : public QuestionWindow<std::optional<Approved>>
{
protected:
    explicit ApprovalWindow(std::chrono::milliseconds limit) : QuestionWindow<std::optional<Approved>>(std::nullopt)
    {
        // It opens unasked: a Return meant for another program must not approve.
        this->setAttribute(Qt::WA_ShowWithoutActivating);
        callAfter(limit, this, [this] { this->reject(); });
    }
};
