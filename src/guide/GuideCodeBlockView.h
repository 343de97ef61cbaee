#pragma once

#include "ui/DynamicBackgroundView.h"

/// A line of code in a box, from which it can be copied.
class GuideCodeBlockView : public DynamicBackgroundView
{
public:
    explicit GuideCodeBlockView(const QString& text);
};
