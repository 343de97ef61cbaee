#pragma once

#include "config/Setting.h"
#include "ui/labels/Label.h"

/// A note below a feature's Privacy Mode switch. It says that a model on another computer gets nothing or, if Privacy
/// Mode is off, shows `warning`. Hidden if the feature is off, or if Privacy Mode is on and this computer's model
/// answers.
class CloudNote : public Label
{
public:
    CloudNote(const Setting<bool>& isFeatureOn, const Setting<bool>& isPrivate, const QString& warning);
};
