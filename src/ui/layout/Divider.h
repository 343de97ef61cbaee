#pragma once

#include "ui/DynamicBackgroundView.h"

/// A thin line between two parts of a window.
class Divider : public DynamicBackgroundView
{
public:
    explicit Divider(Qt::Orientation orientation = Qt::Horizontal) : DynamicBackgroundView(Theme::Color::hairline, 0)
    {
        setHasBorder(false);
        if (orientation == Qt::Vertical)
            setFixedWidth(1);
        else
            setFixedHeight(1);
    }
};
