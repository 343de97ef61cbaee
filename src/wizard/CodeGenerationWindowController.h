#pragma once

#include "ui/WindowController.h"
#include "wizard/PageOrder.h"
#include "wizard/run/WizardRun.h"

#include <array>

class Button;
class GenerationSummaryView;
class QStackedWidget;
class Step5ScriptDetailView;
class StepIndicator;
class WizardStepView;

/// The window of one order: its pages, its run and its summary. The title bar's button only hides it, whatever goes on.
class CodeGenerationWindowController : public WindowController
{
    Q_OBJECT

public:
    CodeGenerationWindowController();
    ~CodeGenerationWindowController() override;

    /// Becomes the description unless there is one already.
    void suggestDescription(const QString& description);
    /// Ends the run, if there is one, without a word.
    Task<> stopRun();

Q_SIGNALS:
    /// The user is done with this order, and the window is closed.
    void finished();

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    enum class State { page, running, failed, done };
    using Action = void (CodeGenerationWindowController::*)();
    struct ButtonRole
    {
        const char* title = nullptr; ///< without one the button is hidden
        Action action = nullptr;     ///< without one it is disabled
    };
    struct Face
    {
        QWidget* view;
        std::array<ButtonRole, 3> buttons; ///< the one that leaves, the secondary and the primary one
    };

    /// What the present state shows.
    Face face() const;
    void enter(State state);
    void updateButtons();
    void press(size_t button);
    WizardStepView& page() const { return *m_pages.value(m_order.current()); }
    void showStep();

    void nextPressed();
    void backPressed();
    void generatePressed();
    void cancelPressed();
    void saveLogsPressed();
    void openFolderPressed();
    void finish();

    /// Makes one attempt after the other, until one is done or the user wants no more.
    Task<> startGeneration();
    Task<> cancelAfterAsking();

    State m_state = State::page;
    PageOrder m_order;
    CodeGenerationRequest m_request;
    std::shared_ptr<WizardRun> m_run; ///< the latest attempt

    StepIndicator* const m_steps;
    QStackedWidget* const m_views;
    Step5ScriptDetailView* const m_scriptDetail;
    const QMap<WizardPage, WizardStepView*> m_pages;
    GenerationProgressView* const m_progress;
    GenerationSummaryView* const m_summary;
    const std::array<Button*, 3> m_buttons;
};
