#pragma once

#include "ui/windows/Attention.h"
#include "ui/windows/QuestionWindow.h"

/// Asks the user whether something may be done, and returns it with their changes. Closing the window means no. So does
/// not answering in time, unless the user is still typing in it.
template <typename Approved> class ApprovalWindow : public QuestionWindow<std::optional<Approved>>
{
protected:
    explicit ApprovalWindow(std::chrono::milliseconds limit) : QuestionWindow<std::optional<Approved>>(std::nullopt)
    {
        // The window opens unexpectedly. If the user is pressing Enter in another program, that must not approve
        // anything.
        this->setAttribute(Qt::WA_ShowWithoutActivating);
        callAfter(limit, this, [this] { expire(); });
    }

private:
    void expire()
    {
        if (this->isActiveWindow() && Attention::wasKeyPressedInQuorin(1min))
            callAfter(1min, this, [this] { expire(); });
        else
            this->reject();
    }
};
