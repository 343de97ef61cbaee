#pragma once

#include "ui/DynamicBackgroundView.h"

/// A tip: a title and a few words on a tinted ground.
class GuideCalloutView : public DynamicBackgroundView
{
public:
    GuideCalloutView(const QString& title, const QString& text);
};
