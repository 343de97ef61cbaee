#pragma once

#include "wizard/pages/WizardStepView.h"

/// The kind of application, which decides on the pages that follow.
class Step3AppTypeView : public WizardStepView
{
public:
    Step3AppTypeView();
};
