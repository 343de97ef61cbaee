#pragma once

#include "ui/labels/Label.h"

/// Shows the `WaitReason`. Takes up no space if there's no reason.
class WaitReasonLabel : public Label
{
public:
    /// If there's a spinner, the reason is only visible while the spinner is.
    explicit WaitReasonLabel(QWidget* spinner = nullptr);

protected:
    bool eventFilter(QObject* spinner, QEvent* event) override;

private:
    bool hasReason() const;
    void update();

    const QWidget* const m_spinner;
};
