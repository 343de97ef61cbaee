#pragma once

#include "actions/setup/AutomationSetup.h"
#include "ui/windows/WindowController.h"

class Button;
class QVBoxLayout;

/// The wizard that switches automation on and writes the first policies. Closed half way it waits at that step;
/// finished, it begins anew.
class AutomationOnboardingWindowController : public WindowController
{
    Q_OBJECT

public:
    static AutomationOnboardingWindowController& shared();

    AutomationOnboardingWindowController(ActionPolicyStore& policies, Settings& settings);

    /// Opens it with this one chosen, too.
    void showFor(ActionProviderType provider);

Q_SIGNALS:
    /// The policies are saved, and the window is closed.
    void finished();

protected:
    bool event(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    void beginAnew();
    void showStep(int step);
    void goNext();
    void applyAndFinish();

    ActionPolicyStore& m_policies;
    Settings& m_settings;
    AutomationSetup m_setup;
    int m_currentStep = 0;
    QVBoxLayout* const m_column;
    QWidget* m_page = nullptr;
    Button* const m_back;
    Button* const m_next;
};
