#pragma once

#include "wizard/pages/WizardStepView.h"

/// The server, its database and its logins.
class Step3bBackendView : public WizardStepView
{
public:
    Step3bBackendView();
};
