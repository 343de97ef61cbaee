#pragma once

#include "wizard/pages/WizardStepView.h"

/// The server, its database, and the accounts.
class Step3bBackendView : public WizardStepView
{
public:
    Step3bBackendView();
};
