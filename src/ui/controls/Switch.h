#pragma once

#include <QCheckBox>
#include <QVariantAnimation>

/// Turns something on or off immediately. For screen readers, it's a checkbox.
class Switch : public QCheckBox
{
    Q_OBJECT

public:
    Switch();

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

protected:
    void paintEvent(QPaintEvent* event) override;
    bool hitButton(const QPoint& position) const override { return rect().contains(position); }

private:
    void slide(bool isOn);

    QVariantAnimation m_knobAnimation;
};
