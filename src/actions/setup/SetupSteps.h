#pragma once

#include "actions/setup/AutomationSetup.h"

class QWidget;

/// The pages of the setup wizard. They show the choices in `setup`, and save the user's changes there immediately.
namespace SetupSteps {
QWidget* showWelcome(AutomationSetup& setup);
QWidget* showProviders(AutomationSetup& setup);
QWidget* showSafetyLevel(AutomationSetup& setup);
QWidget* showScope(AutomationSetup& setup);
QWidget* showSummary(AutomationSetup& setup);
} // namespace SetupSteps
