#pragma once

#include "ui/DynamicBackgroundView.h"

class Label;

/// A spinner, a message and a Cancel button in the middle of the screen. It never takes the keyboard. Requests show it
/// through a `QuickActionProgressController`.
class QuickActionProgressWindow : public DynamicBackgroundView
{
    Q_OBJECT

public:
    QuickActionProgressWindow();

    /// A message or reason of more than three lines is cut.
    void showMessage(const QString& message, const QString& reasonToWait);

Q_SIGNALS:
    void cancelPressed();

private:
    Label* m_status;
    Label* m_reason;
};
