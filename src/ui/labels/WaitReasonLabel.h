#pragma once

#include "ui/labels/Label.h"

/// Says the `WaitReason`, and takes no room without one.
class WaitReasonLabel : public Label
{
    Q_OBJECT

public:
    /// With a spinner it speaks only while that one turns.
    explicit WaitReasonLabel(QWidget* spinner = nullptr);

protected:
    bool eventFilter(QObject* spinner, QEvent* event) override;

private:
    bool speaks() const;
    void update();

    const QWidget* const m_spinner;
};
