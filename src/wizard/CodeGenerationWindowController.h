#pragma once

#include "ui/windows/WindowController.h"
#include "wizard/GenerationType.h"
#include "wizard/run/WizardRun.h"

#include <array>

class Button;
class GenerationSummaryView;
class ModelApprovalView;
class OrderPages;
class PlanView;
class QStackedWidget;
class StepIndicator;

/// The window of one order: its pages, its run and its summary. The title bar's button only hides it, whatever goes on.
class CodeGenerationWindowController : public WindowController
{
    Q_OBJECT

public:
    CodeGenerationWindowController();
    ~CodeGenerationWindowController() override;

    /// Becomes the description unless there is another already.
    bool suggestDescription(const QString& description);
    /// In the log, of an order that waits for the end of this one.
    void tellOfNextOrder(const QString& description);
    /// Takes the pages of an application or a script, unless the pages have been left for a run.
    void handleGenerationTypeChanged(GenerationType type);

    bool isDone() const { return m_state == State::done; }
    bool hasFailed() const { return m_state == State::failed; }
    /// The user closed it before its run.
    bool isLeft() const { return m_state == State::page && !isVisible(); }

    /// Makes one attempt after the other at what the pages have saved, until one is done or the user wants no more.
    Task<> startGeneration();
    /// Ends the run, if there is one, without a word.
    Task<> stopRun();

Q_SIGNALS:
    /// The user is done with this order, and the window is closed.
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
        const char* title = nullptr; ///< without one the button is hidden
        Action action = nullptr;     ///< without one it is disabled
    };
    struct Face
    {
        QWidget* view;
        std::array<ButtonRole, 4> buttons; ///< the one that leaves, Regenerate, the secondary and the primary one
    };

    /// What the present state shows.
    Face face() const;
    void enter(State state);
    void updateButtons();
    void press(size_t button);
    /// The plan on display; null when there is none.
    PlanView* shownPlan() const;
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
    void finish();

    Task<ProposedDataModel::Entities> showModelApprovalDialog(ProposedDataModel proposal, ModelChoice model,
                                                              std::stop_token stop);
    Task<> cancelAfterAsking();

    State m_state = State::page;
    std::shared_ptr<WizardRun> m_run; ///< the latest attempt

    StepIndicator* const m_steps;
    QStackedWidget* const m_views;
    OrderPages* const m_pages;
    GenerationProgressView* const m_progress;
    GenerationSummaryView* const m_summary;
    ModelApprovalView* m_approval = nullptr; ///< while a run waits for its answer
    const std::array<Button*, 4> m_buttons;
};
