#pragma once

#include "ui/windows/WindowController.h"
#include "wizard/GenerationType.h"
#include "wizard/run/WizardRun.h"

#include <array>

class Button;
class GenerationSummaryView;
class ModelApprovalView;
class RequestPages;
class PlanView;
class QStackedWidget;
class StepIndicator;

/// The window for one project: its pages, its run, and the summary. Closing it from the title bar only hides it, even
/// during a run.
class CodeGenerationWindowController : public WindowController
{
    Q_OBJECT

public:
    CodeGenerationWindowController();
    ~CodeGenerationWindowController() override;

    /// Uses this text as the description if there isn't one yet. Returns whether it's the description now.
    bool suggestDescription(const QString& description);
    QString description() const;
    /// Logs that another project is waiting for this one to finish.
    void logNextRequest(const QString& description);
    /// Switches to the pages for an app or a script, unless a run has started.
    void handleGenerationTypeChanged(GenerationType type);

    bool isDone() const { return m_state == State::done; }
    bool hasFailed() const { return m_state == State::failed; }
    /// Whether the user closed the window before starting a run.
    bool wasAbandoned() const { return m_state == State::page && !isVisible(); }

    /// Generates the project that the pages describe. Retries until a run succeeds or the user gives up.
    Task<> startGeneration();
    /// Ends the run, if there is one, without asking or telling the user.
    Task<> stopRun();

Q_SIGNALS:
    /// The user is done with this project, and the window is closed.
    void finished();

protected:
    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    bool eventFilter(QObject* comboBox, QEvent* event) override;

private:
    enum class State { page, running, approving, failed, done };
    using Action = void (CodeGenerationWindowController::*)();
    struct ButtonRole
    {
        const char* title = nullptr; ///< if null, the button is hidden
        Action action = nullptr;     ///< if null, the button is disabled
    };
    struct WindowContent
    {
        QWidget* view;
        std::array<ButtonRole, 4> buttons; ///< in this order: leave, Regenerate, secondary, primary
    };

    /// The view and the buttons for the current state.
    WindowContent currentContent() const;
    void enterState(State state);
    void updateButtons();
    void pressButton(size_t position);
    /// The plan on the current page. Null if there isn't one.
    PlanView* currentPlan() const;
    void showStep();

    void nextPressed();
    void backPressed();
    void generatePressed();
    void regenerateModelPressed();
    void modelApprovalApprovePressed();
    void modelApprovalCancelPressed();
    void cancelPressed();
    void saveLogsPressed();
    void openFolderPressed();
    void finishProject();

    Task<ProposedDataModel::Entities> showModelApprovalDialog(ProposedDataModel proposal, ModelChoice model,
                                                              std::stop_token stop);
    Task<> confirmCancel();

    State m_state = State::page;
    std::shared_ptr<WizardRun> m_run; ///< the latest attempt

    StepIndicator* const m_stepIndicator;
    QStackedWidget* const m_viewStack;
    RequestPages* const m_pages;
    GenerationProgressView* const m_progressView;
    GenerationSummaryView* const m_summaryView;
    ModelApprovalView* m_approvalView = nullptr; ///< exists while a run waits for the user's approval
    const std::array<Button*, 4> m_buttons;
};
