#pragma once

#include "ui/Theme.h"

#include <QWidget>

/// Longer lines are tiring.
constexpr int readableWidth = Theme::step * 190;

/// As high as its layout needs for the width it is given. Other widgets work out a size of their own first, for which
/// all lines of a long text would be broken two more times.
template <typename Widget = QWidget> class FlowingWidget : public Widget
{
public:
    using Widget::Widget;

    QSize sizeHint() const override { return this->hasHeightForWidth() ? QSize(readableWidth, 0) : Widget::sizeHint(); }
    QSize minimumSizeHint() const override
    {
        return this->hasHeightForWidth() ? QSize(0, 0) : Widget::minimumSizeHint();
    }
};
