#pragma once

#include "ui/DynamicBackgroundView.h"

/// A tip: a title and a short text on a tinted background.
class GuideCalloutView : public DynamicBackgroundView
{
public:
    GuideCalloutView(const QString& title, const QString& text);
};
