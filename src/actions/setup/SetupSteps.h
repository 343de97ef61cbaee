#pragma once

#include "actions/setup/AutomationSetup.h"

class QWidget;

/// The pages of the setup wizard. Each shows what is chosen so far, and writes the user's changes there at once.
namespace SetupSteps {
QWidget* showWelcome(AutomationSetup& setup);
QWidget* showProviders(AutomationSetup& setup);
QWidget* showSafetyLevel(AutomationSetup& setup);
QWidget* showScope(AutomationSetup& setup);
QWidget* showSummary(AutomationSetup& setup);
} // namespace SetupSteps
