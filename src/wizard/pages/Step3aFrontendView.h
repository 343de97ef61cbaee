#pragma once

#include "wizard/pages/WizardStepView.h"

/// The web pages of a full-stack app.
class Step3aFrontendView : public WizardStepView
{
public:
    Step3aFrontendView();
};
