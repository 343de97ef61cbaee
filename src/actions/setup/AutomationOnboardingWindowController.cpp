/*
 * Runs the setup wizard as a row of pages that all edit one shared set of choices. Showing a step
 * replaces the current page with a new one built from those choices, so going back or closing the
 * window loses nothing that was entered. The last step applies the choices to the policies and
 * settings, closes the window, resets the wizard and then announces that it has finished. Starting
 * over derives the preselected services from the settings.
 */
#include "actions/setup/AutomationOnboardingWindowController.h"

#include "actions/ActionCoordinator.h"
#include "actions/ActionServices.h"
#include "actions/policy/ActionPolicyStore.h"
#include "actions/setup/SetupSteps.h"
#include "ui/controls/Button.h"
#include "ui/labels/StoreNotice.h"
#include "ui/windows/Alert.h"

#include <QKeyEvent>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
// A function that builds the page from the current choices, and the ID of the text on the button
// that leaves it.
struct Step
{
    QWidget* (*newPage)(AutomationSetup& setup);
    const char* next;
};

// The position in this array is the step number. The button of the last entry applies the setup
// instead of showing another page.
constexpr Step steps[] = {
    {SetupSteps::showWelcome, QT_TRID_NOOP("automationOnboarding.getStarted")},
    {SetupSteps::showProviders, QT_TRID_NOOP("automationOnboarding.next")},
    {SetupSteps::showSafetyLevel, QT_TRID_NOOP("automationOnboarding.next")},
    {SetupSteps::showScope, QT_TRID_NOOP("automationOnboarding.next")},
    {SetupSteps::showSummary, QT_TRID_NOOP("automationOnboarding.enable")},
};

constexpr QSize windowSize(500, 450);
} // namespace

AutomationOnboardingWindowController& AutomationOnboardingWindowController::shared()
{
    static auto* const instance = [] {
        auto* wizard = new AutomationOnboardingWindowController(ActionPolicyStore::shared(), Settings::shared());
        connect(wizard, &AutomationOnboardingWindowController::finished, &ActionCoordinator::shared(),
                &ActionCoordinator::setupFinished);
        return wizard;
    }();
    return *instance;
}

AutomationOnboardingWindowController::AutomationOnboardingWindowController(ActionPolicyStore& policies,
                                                                           Settings& settings)
    : WindowController(u"automationOnboarding"_s, windowSize), m_policies(policies), m_settings(settings),
      m_column(new QVBoxLayout(this)), m_backButton(new Button(qtTrId("automationOnboarding.back"))),
      m_nextButton(new Button({}, Button::Kind::primary))
{
    setWindowTitle(qtTrId("automationOnboarding.windowTitle"));
    setFixedSize(windowSize);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(m_backButton);
    buttons->addStretch();
    buttons->addWidget(m_nextButton);
    m_column->setContentsMargins(QMargins(8, 8, 8, 6) * Theme::step);
    m_column->setSpacing(Theme::step * 3);
    // Pages are inserted above this stretch, which keeps the notice and the buttons at the bottom.
    m_column->addStretch(1);
    m_column->addWidget(new StoreNotice(policies));
    m_column->addLayout(buttons);

    connect(m_backButton, &Button::clicked, this, [this] { showStep(m_currentStep - 1); });
    connect(m_nextButton, &Button::clicked, this, &AutomationOnboardingWindowController::goNext);
    // Creates the first page, so the layout and both buttons must exist by now.
    startOver();
}

void AutomationOnboardingWindowController::showFor(ActionProviderType provider)
{
    // This has to come first. Showing the window on the first step starts over, which would
    // discard a provider added before.
    showWindow();
    QList<ActionProviderType>& chosenProviders = m_setup.providers;
    // Inserts the provider at its sorted position, and only once, so that the order stays the same
    // as if its box had been checked.
    if (!chosenProviders.contains(provider))
        chosenProviders.insert(std::ranges::lower_bound(chosenProviders, provider), provider);
    // Builds the page again, because the existing one was made before the provider was added.
    showStep(m_currentStep);
}

void AutomationOnboardingWindowController::showEvent(QShowEvent* event)
{
    // Spontaneous events come from the window system, for example when a minimized window is
    // restored. They don't reset the choices. Later steps are kept too, so that the user can
    // continue there.
    if (m_currentStep == 0 && !event->spontaneous()) // services may have changed since the window was closed
        startOver();
    WindowController::showEvent(event);
}

bool AutomationOnboardingWindowController::event(QEvent* event)
{
    // The window grows with its content and shrinks again, but never below its normal height of
    // 450. The height is set here because the size is fixed and the layout can't change it.
    if (event->type() == QEvent::LayoutRequest) // notes about what's missing appear later, and may be long
        setFixedHeight(std::max(windowSize.height(), m_column->totalHeightForWidth(windowSize.width())));
    return WindowController::event(event);
}

void AutomationOnboardingWindowController::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        return WindowController::keyPressEvent(event);
    // Enter acts as the Next button wherever the focus is, except on the Back button.
    if (!event->isAutoRepeat()) // otherwise, holding down the key would skip through all steps
        (m_backButton->hasFocus() ? m_backButton : m_nextButton)->click();
}

void AutomationOnboardingWindowController::startOver()
{
    m_setup = {};
    const auto isOn = [this](const ActionService& service) { return (m_settings.*service.isEnabled)(); };
    // If no service is on, this is taken for the first run, and the suggested ones are selected.
    // If even one is on, exactly those that are on get selected.
    const bool isFirstTime = std::ranges::none_of(actionServices(), isOn);
    for (const ActionService& service : actionServices()) {
        if (isFirstTime ? service.isSuggested : isOn(service))
            m_setup.providers.append(service.type);
    }
    showStep(0);
}

void AutomationOnboardingWindowController::showStep(int step)
{
    m_currentStep = step;
    // Takes the focus away from the old page before it's removed.
    m_nextButton->setFocus();
    if (m_page) {
        // Deletion is delayed, so the page must leave the window now. Otherwise, the old and the
        // new page would be visible together for a moment.
        m_page->setParent(nullptr);
        m_page->deleteLater(); // the Enter key may have been pressed in one of its controls, which is still handling it
    }
    m_page = steps[step].newPage(m_setup);
    m_column->insertWidget(0, m_page);
    m_backButton->setVisible(step > 0);
    m_nextButton->setText(qtTrId(steps[step].next));
}

void AutomationOnboardingWindowController::goNext()
{
    // With five steps, 3 + 1 < 5 still leads to the last page, while 4 + 1 doesn't and applies the
    // setup.
    if (m_currentStep + 1 < std::ssize(steps))
        showStep(m_currentStep + 1);
    else
        applyAndFinish();
}

void AutomationOnboardingWindowController::applyAndFinish()
{
    // Don't finish while the stored policies can't be read. Those from an earlier run would stay in force, and might
    // allow more than the user has just chosen.
    if (!m_policies.isLoaded())
        return start(warn(qtTrId("automationOnboarding.windowTitle"), qtTrId("action.policiesUnreadable"), this),
                     "reporting unreadable policies");
    m_setup.apply(m_policies, m_settings);
    close();
    // Runs after the settings have been written, so the services that were just turned on are
    // preselected next time.
    startOver();
    Q_EMIT finished();
}
