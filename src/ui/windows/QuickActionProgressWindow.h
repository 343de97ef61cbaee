#pragma once

#include "ui/DynamicBackgroundView.h"

class Label;

/// A spinner, a message, and a Cancel button in the center of the screen. It never takes the keyboard focus. Use
/// `QuickActionProgressController` to show it.
class QuickActionProgressWindow : public DynamicBackgroundView
{
    Q_OBJECT

public:
    QuickActionProgressWindow();

    /// Cuts off messages and reasons after three lines.
    void showMessage(const QString& message, const QString& reasonToWait);

Q_SIGNALS:
    void cancelPressed();

private:
    Label* m_status;
    Label* m_reason;
};
