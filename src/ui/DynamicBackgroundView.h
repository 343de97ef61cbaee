#pragma once

#include "ui/Theme.h"

#include <QWidget>

/// A colored surface with rounded corners. Without a parent, it's a floating window without a frame.
class DynamicBackgroundView : public QWidget
{
    Q_OBJECT

public:
    explicit DynamicBackgroundView(DynamicColor color, int cornerRadius = Theme::cardRadius, QWidget* parent = nullptr);

    void setDynamicBackgroundColor(DynamicColor color);
    void setHasBorder(bool hasBorder);

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    DynamicColor m_color;
    const int m_radius;
    bool m_hasBorder = true;
};
