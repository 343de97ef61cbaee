#pragma once

#include "wizard/pages/WizardStepView.h"

/// The framework and the identifier of a mobile app.
class Step3MobileView : public WizardStepView
{
public:
    Step3MobileView();
};
