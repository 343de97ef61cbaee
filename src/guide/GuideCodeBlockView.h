#pragma once

#include "ui/DynamicBackgroundView.h"

/// A line of code in a box, with a way to copy it.
class GuideCodeBlockView : public DynamicBackgroundView
{
public:
    explicit GuideCodeBlockView(const QString& text);
};
