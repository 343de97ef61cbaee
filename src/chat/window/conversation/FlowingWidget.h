#pragma once

#include "ui/Theme.h"

#include <QWidget>

/// The maximum width of text, because longer lines are tiring to read.
constexpr int readableWidth = Theme::step * 190;

/// A widget whose height is what its layout needs for the current width. Other widgets first calculate a preferred
/// size, for which all lines of a long text would be wrapped two more times.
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
