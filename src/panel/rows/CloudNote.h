#pragma once

#include "config/Setting.h"
#include "ui/labels/Label.h"

/// Stands below a feature's Privacy Mode, and says what a model in a cloud gets of it: what `warning` tells, or
/// nothing. Hidden while the user's own model answers in that mode, and while the feature is off.
class CloudNote : public Label
{
    Q_OBJECT

public:
    CloudNote(const Setting<bool>& isFeatureOn, const Setting<bool>& isPrivate, const QString& warning);
};
