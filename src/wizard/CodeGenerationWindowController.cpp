/*
 * Leads one project through its pages, its run, the approval of a model, and the summary.
 * `m_state` decides everything that's visible: currentContent() turns it into a view and four
 * button roles, and enterState() applies them. Clicks and the Enter key both end up in
 * pressButton(), which looks up the role for the current state. startGeneration() is the coroutine
 * that makes the attempts and changes the state as they proceed; the run calls back into
 * showModelApprovalDialog() when it needs an approval.
 */
#include "wizard/CodeGenerationWindowController.h"

#include "platform/Desktop.h"
#include "ui/controls/Button.h"
#include "ui/Theme.h"
#include "wizard/LLMPickerView.h"
#include "wizard/plans/ModelApprovalView.h"
#include "wizard/RequestPages.h"
#include "wizard/run/GenerationLog.h"
#include "wizard/run/GenerationLogView.h"
#include "wizard/run/GenerationProgressView.h"
#include "wizard/run/GenerationSummaryView.h"
#include "wizard/run/RunQuestions.h"
#include "wizard/StepIndicator.h"

#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QStackedWidget>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
// The values are indexes into `m_buttons` and into the roles from currentContent(), and also the
// order in the row. All of them have to change together.
enum ButtonPosition { leaving, regenerating, secondary, primary };

bool isEnterKey(const QKeyEvent& event)
{
    return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter;
}
} // namespace

CodeGenerationWindowController::CodeGenerationWindowController()
    : WindowController(u"codeGeneration"_s, {720, 600}), m_stepIndicator(new StepIndicator),
      m_viewStack(new QStackedWidget), m_pages(new RequestPages), m_progressView(new GenerationProgressView),
      m_summaryView(new GenerationSummaryView),
      m_buttons{new Button({}), new Button({}), new Button({}), new Button({}, Button::Kind::primary)}
{
    setMinimumSize(600, 550);
    m_viewStack->addWidget(m_pages);
    m_viewStack->addWidget(m_progressView);
    m_viewStack->addWidget(m_summaryView);

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 2);
    for (const ButtonPosition position : {leaving, regenerating, secondary, primary}) {
        row->addWidget(m_buttons[position]);
        connect(m_buttons[position], &Button::clicked, this, [this, position] { pressButton(position); });
    }
    // The stretch goes in at index 2, so the leaving and regenerating buttons stay on the left and
    // the other two move to the right.
    row->insertStretch(secondary);
    m_buttons[primary]->setMinimumWidth(Theme::step * 32);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(QMargins() + Theme::step * 6);
    column->setSpacing(Theme::step * 4);
    column->addWidget(m_stepIndicator);
    column->addWidget(m_viewStack, 1);
    column->addLayout(row);
    // From a page's last field, the Tab key should lead to the button that continues, not to Cancel.
    for (const ButtonPosition position : {secondary, regenerating, leaving})
        setTabOrder(m_buttons[position + 1], m_buttons[position]);

    connect(m_pages, &RequestPages::stepChanged, this, &CodeGenerationWindowController::showStep);
    connect(m_pages, &RequestPages::validationChanged, this, &CodeGenerationWindowController::updateButtons);
    connect(m_pages, &RequestPages::generationTypeChanged, this,
            &CodeGenerationWindowController::handleGenerationTypeChanged);
    // Comes last because it fills the indicator, the stack and the buttons that are set up above.
    showStep();
}

CodeGenerationWindowController::~CodeGenerationWindowController()
{
    // A destructor can't wait, so stopping becomes a task of its own.
    start(stopRun(), "stopping a generation run");
}

// Built anew for each call, so the titles follow the current page and app type. They are only text
// IDs here; updateButtons() translates them.
CodeGenerationWindowController::WindowContent CodeGenerationWindowController::currentContent() const
{
    using Self = CodeGenerationWindowController;
    const ButtonRole cancel{QT_TRID_NOOP("common.cancel"), &Self::cancelPressed};
    const ButtonRole back{QT_TRID_NOOP("codeGen.back"), &Self::backPressed};
    const char* const generate = m_pages->appType() == AppType::script ? QT_TRID_NOOP("codeGen.generateScript")
                                                                       : QT_TRID_NOOP("codeGen.generate");
    const ButtonRole next{m_pages->order().isLast() ? generate : QT_TRID_NOOP("codeGen.next"), &Self::nextPressed};
    // Without a plan the title is null, which hides the button.
    const ButtonRole regenerate{currentPlan() ? currentPlan()->regenerateTitle() : nullptr,
                                &Self::regenerateModelPressed};
    const char* const close = QT_TRID_NOOP("codeGen.buttonClose");
    switch (m_state) {
    case State::page:
        return {m_pages, {{cancel, regenerate, m_pages->order().isFirst() ? ButtonRole() : back, next}}};
    case State::running:
        // Back and Next keep their titles but have no action, so they stay in place, disabled.
        // Only Cancel works during a run.
        return {m_progressView, {{cancel, {}, {back.title}, {next.title}}}};
    case State::approving:
        return {m_approvalView,
                {{{cancel.title, &Self::modelApprovalCancelPressed},
                  regenerate,
                  {},
                  {QT_TRID_NOOP("codeGen.buttonApprove"), &Self::modelApprovalApprovePressed}}}};
    case State::failed:
        // Close asks about the log first here, because cancelPressed() only skips the question on
        // a page. Once the project is done, Close ends it directly.
        return {
            m_progressView,
            {{{close, &Self::cancelPressed}, {}, back, {QT_TRID_NOOP("codeGen.buttonRetry"), &Self::generatePressed}}}};
    case State::done:
        return {m_summaryView,
                {{{close, &Self::finishProject},
                  {},
                  {QT_TRID_NOOP("codeGen.saveLogs"), &Self::saveLogsPressed},
                  {QT_TRID_NOOP("codeGen.openFolder"), &Self::openFolderPressed}}}};
    }
}

PlanView* CodeGenerationWindowController::currentPlan() const
{
    // During an approval, the plan is the view on top of the stack, not the page that was open
    // before the run. The cast gives null for a page that isn't a plan.
    return m_state == State::approving ? m_approvalView : qobject_cast<PlanView*>(&m_pages->currentPage());
}

void CodeGenerationWindowController::enterState(State state)
{
    // Has to be set first, since currentContent() and updateButtons() read it.
    m_state = state;
    QWidget* view = currentContent().view;
    m_stepIndicator->setVisible(state == State::page);
    m_viewStack->setCurrentWidget(view);
    updateButtons();
    const bool needsUser = state == State::approving || state == State::done;
    // A hidden or minimized window comes back when the user has to approve something or the
    // project is done, but without taking the focus from another program. The other states leave
    // it as it is.
    if (needsUser && (!isVisible() || isMinimized()))
        showWithoutActivating();
    // A page or view that names a focus proxy gets the focus there. Otherwise, it goes to the
    // primary button, so that Enter and Space continue.
    const QWidget* focused = state == State::page ? &m_pages->currentPage() : view;
    (focused->focusProxy() ? focused->focusProxy() : m_buttons[primary])->setFocus();
}

void CodeGenerationWindowController::updateButtons()
{
    const std::array<ButtonRole, 4> roles = currentContent().buttons;
    const WizardStepView& page = m_pages->currentPage();
    // Only pages that validate live disable the button. On the others it stays enabled, and
    // nextPressed() points out what's missing.
    const bool waitsForInput = m_state == State::page && page.validatesLive() && !page.validate();
    for (const ButtonPosition position : {leaving, regenerating, secondary, primary}) {
        const auto [title, action] = roles[position];
        m_buttons[position]->setText(title ? qtTrId(title) : QString());
        m_buttons[position]->setVisible(title != nullptr);
        m_buttons[position]->setEnabled(action && !(position == primary && waitsForInput));
    }
}

void CodeGenerationWindowController::pressButton(size_t position)
{
    // The Enter key gets here even if the primary button is disabled. During a run the action is
    // null, so nothing happens; on a page, nextPressed() looks for missing input itself.
    if (const Action action = currentContent().buttons.at(position).action)
        (this->*action)();
}

void CodeGenerationWindowController::closeEvent(QCloseEvent* event)
{
    WindowController::closeEvent(event);
    // In the other states, closing only hides the window, and the project can be continued. A
    // project that's done has nothing left to show, so this ends it.
    if (isDone())
        Q_EMIT finished();
}

void CodeGenerationWindowController::keyPressEvent(QKeyEvent* event)
{
    // Without this check, holding the key down would rush through the pages.
    if (isEnterKey(*event) && !event->isAutoRepeat())
        return pressButton(primary);
    WindowController::keyPressEvent(event);
}

bool CodeGenerationWindowController::eventFilter(QObject*, QEvent* event)
{
    if (event->type() != QEvent::KeyPress || !isEnterKey(*static_cast<QKeyEvent*>(event)))
        return false;
    // The event is consumed even if it's a repeated one that doesn't press the button, so the
    // combo box gets no Enter key at all.
    keyPressEvent(static_cast<QKeyEvent*>(event));
    return true;
}

// Runs at each change of step, so boxes that were added since the last one get the filter, too.
// Installing it again on the same box doesn't make it run twice.
void CodeGenerationWindowController::showStep()
{
    // On GNOME and Xfce, Enter would open a combo box instead of continuing, and two pages start with one.
    for (QComboBox* box : m_pages->findChildren<QComboBox*>())
        box->installEventFilter(this);
    setWindowTitle(
        textFor(m_pages->appType(), QT_TRID_NOOP("codeGen.windowTitle"), QT_TRID_NOOP("codeGen.scriptWindowTitle")));
    m_stepIndicator->showStep(m_pages->order());
    enterState(State::page);
}

bool CodeGenerationWindowController::suggestDescription(const QString& description)
{
    return m_pages->suggestDescription(description);
}

QString CodeGenerationWindowController::description() const
{
    return m_pages->description();
}

void CodeGenerationWindowController::logNextRequest(const QString& description)
{
    m_progressView->log().appendLog(qtTrId("codeGen.nextRequest").arg(description));
}

void CodeGenerationWindowController::handleGenerationTypeChanged(GenerationType type)
{
    // Once a run has started, its request has to stay as it is, so a later call changes nothing.
    if (m_state == State::page)
        m_pages->handleGenerationTypeChanged(type);
}

void CodeGenerationWindowController::nextPressed()
{
    // Comes before the check for the last page, so that a run can't start while that page lacks
    // something.
    if (QWidget* missingInput = m_pages->currentPage().missingInput()) {
        QApplication::beep();
        missingInput->setFocus();
        return m_pages->currentPage().explainMissingInput();
    }
    if (m_pages->order().isLast())
        return generatePressed();
    m_pages->proceed();
}

void CodeGenerationWindowController::backPressed()
{
    m_pages->goBack();
}

void CodeGenerationWindowController::regenerateModelPressed()
{
    // The button is only visible if there is a plan, so this isn't null.
    currentPlan()->regenerate();
}

void CodeGenerationWindowController::generatePressed()
{
    start(startGeneration(), "generating code");
}

Task<> CodeGenerationWindowController::startGeneration()
{
    using Kind = WizardRun::Outcome::Kind;
    using Answer = RunDialogs::Answer;
    // What the user picked on the page becomes a setting only now, when it's used. Leaving the
    // wizard earlier doesn't change the settings here.
    m_pages->llmPicker().savePick();
    // After each `co_await`, the window still exists unless the run has been canceled.
    for (bool hasSwitchedModel = false;;) {
        // Each attempt is a new run, which gets the list of files that the previous one created.
        // The local pointer keeps the run alive if the window is deleted during a wait, so
        // isCancelled() can be asked before any member is touched.
        const auto run = std::make_shared<WizardRun>(
            m_pages->request(), m_pages->llmPicker().selected(), *m_progressView,
            m_run ? m_run->createdFiles() : CreatedFiles(),
            std::bind_front(&CodeGenerationWindowController::showModelApprovalDialog, this));
        m_run = run;
        if (hasSwitchedModel)
            run->announceModel();
        enterState(State::running);
        const WizardRun::Outcome outcome = co_await run->perform();
        if (run->isCancelled())
            co_return;
        if (outcome.kind == Kind::done) {
            m_summaryView->configure(outcome.stats, m_pages->appType());
            co_return enterState(State::done);
        }
        m_progressView->showFailure(outcome.message);
        enterState(State::failed);
        // A stopped run isn't followed by a question. The window stays in the failed state, where
        // the user can still retry or go back.
        if (outcome.kind == Kind::stopped)
            co_return;

        const Answer answer = co_await run->dialogs().askWithLog(RunQuestions::aboutFailure(outcome.message));
        hasSwitchedModel = answer == Answer::otherModel;
        // A plain retry keeps the model of this run. If the user wants another one but closes the
        // picker without a choice, this is empty, and the loop ends in the failed state.
        const std::optional<ModelChoice> model =
            hasSwitchedModel ? co_await run->dialogs().showModelPicker(run->model()) : run->model();
        if (answer == Answer::none || !model || run->isCancelled())
            co_return;
        // The next round reads the model back from the picker.
        m_pages->llmPicker().select(*model);
    }
}

Task<ProposedDataModel::Entities> CodeGenerationWindowController::showModelApprovalDialog(ProposedDataModel proposal,
                                                                                          ModelChoice model,
                                                                                          std::stop_token stop)
{
    // The member is for the buttons. The local pointer tells after the wait whether the view still
    // exists, because the members can't be read if the window is gone.
    const QPointer approvalView = m_approvalView = new ModelApprovalView(proposal, model);
    // The stack becomes the parent, so the view is deleted along with the window.
    m_viewStack->addWidget(approvalView);
    enterState(State::approving);
    const ProposedDataModel::Entities approvedEntities = co_await approvalView->answer(stop);
    if (approvalView) { // otherwise, it was deleted with the window
        // The state changes before the view is deleted, because currentContent() returns that view
        // as long as the state is `approving`.
        enterState(State::running);
        delete std::exchange(m_approvalView, nullptr);
    }
    co_return approvedEntities;
}

void CodeGenerationWindowController::modelApprovalApprovePressed()
{
    m_approvalView->approve();
}

void CodeGenerationWindowController::modelApprovalCancelPressed()
{
    m_approvalView->refuse();
}

Task<> CodeGenerationWindowController::stopRun()
{
    if (m_run)
        co_await m_run->cancel();
}

void CodeGenerationWindowController::cancelPressed()
{
    // On a page no attempt is under way, so there's nothing to confirm.
    if (m_state == State::page)
        return finishProject();
    start(confirmCancel(), "cancelling a generation run");
}

Task<> CodeGenerationWindowController::confirmCancel()
{
    // The window may be deleted while the question is open.
    const QPointer self(this);
    enum class Log { save, drop };
    const auto choice = co_await askToChoose<Log>(
        {.title = qtTrId("codeGen.saveLogsTitle"), .message = qtTrId("codeGen.saveLogsMessage")},
        {{Log::save, qtTrId("codeGen.saveLogsSave")}, {Log::drop, qtTrId("codeGen.saveLogsDontSave")}}, this);
    // Without an answer, the project and its run go on.
    if (!self || !choice)
        co_return;
    // Both texts are copied before finishProject(), because its signal lets the window be deleted.
    // For the same reason, the log is saved without a parent window.
    const QString log = m_progressView->log().toPlainText();
    const QString name = m_pages->request().appName;
    finishProject();
    if (choice == Log::save)
        co_await GenerationLog::saveLogToFile(log, name, nullptr);
}

void CodeGenerationWindowController::saveLogsPressed()
{
    start(GenerationLog::saveLogToFile(m_progressView->log().toPlainText(), m_pages->request().appName, this),
          "saving a log");
}

void CodeGenerationWindowController::openFolderPressed()
{
    if (!Desktop::shared().openFile(m_pages->request().outputPath))
        start(warn(qtTrId("codeGen.folderNotOpened"), m_pages->request().outputPath, this),
              "reporting a missing folder");
}

void CodeGenerationWindowController::finishProject()
{
    // The window is hidden before the signal, since the receiver may open the next project's
    // window at once. hide() doesn't cause a close event, so closeEvent() doesn't send the signal
    // a second time.
    start(stopRun(), "stopping a generation run");
    hide();
    Q_EMIT finished();
}
