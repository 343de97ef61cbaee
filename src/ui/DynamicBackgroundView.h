#pragma once

#include "ui/Theme.h"

#include <QWidget>

/// A coloured surface with round corners. Shown as a window of its own it is one that floats: without a frame, its
/// corners cut away.
class DynamicBackgroundView : public QWidget
{
    Q_OBJECT

public:
    explicit DynamicBackgroundView(DynamicColor color, int cornerRadius = Theme::cardRadius, QWidget* parent = nullptr);

    void setDynamicBackgroundColor(DynamicColor color);
    void setDynamicCornerRadius(int radius);
    void setHasBorder(bool hasBorder);

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    DynamicColor m_color;
    int m_radius;
    bool m_hasBorder = true;
};
