#pragma once

#include "wizard/pages/WizardStepView.h"

/// The kind of app, which determines the next pages.
class Step3AppTypeView : public WizardStepView
{
public:
    Step3AppTypeView();
};
