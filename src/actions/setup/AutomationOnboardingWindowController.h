#pragma once

#include "actions/setup/AutomationSetup.h"
#include "ui/windows/WindowController.h"

class Button;
class QVBoxLayout;

/// The wizard that turns on automation and creates the first policies. If it's closed halfway, it continues with the
/// same step later. After it's finished, it starts over.
class AutomationOnboardingWindowController : public WindowController
{
    Q_OBJECT

public:
    static AutomationOnboardingWindowController& shared();

    AutomationOnboardingWindowController(ActionPolicyStore& policies, Settings& settings);

    /// Opens the wizard with this service preselected.
    void showFor(ActionProviderType provider);

Q_SIGNALS:
    /// The policies have been saved, and the window is closed.
    void finished();

protected:
    bool event(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    void startOver();
    void showStep(int step);
    void goNext();
    void applyAndFinish();

    ActionPolicyStore& m_policies;
    Settings& m_settings;
    AutomationSetup m_setup;
    int m_currentStep = 0;
    QVBoxLayout* const m_column;
    QWidget* m_page = nullptr;
    Button* const m_backButton;
    Button* const m_nextButton;
};
