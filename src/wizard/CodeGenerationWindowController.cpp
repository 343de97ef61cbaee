#include "wizard/CodeGenerationWindowController.h"

#include "platform/Desktop.h"
#include "ui/Button.h"
#include "ui/Theme.h"
#include "wizard/LLMPickerView.h"
#include "wizard/pages/Step1DescriptionView.h"
#include "wizard/pages/Step3TechStackView.h"
#include "wizard/pages/Step4OutputPathView.h"
#include "wizard/pages/Step5ScriptDetailView.h"
#include "wizard/run/GenerationLog.h"
#include "wizard/run/GenerationLogView.h"
#include "wizard/run/GenerationProgressView.h"
#include "wizard/run/GenerationSummaryView.h"
#include "wizard/run/RunQuestions.h"
#include "wizard/StepIndicator.h"

#include <QApplication>
#include <QKeyEvent>
#include <QStackedWidget>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
enum ButtonPlace { leaving, secondary, primary };
}

CodeGenerationWindowController::CodeGenerationWindowController()
    : WindowController(u"codeGeneration"_s, {720, 600}), m_steps(new StepIndicator), m_views(new QStackedWidget),
      m_scriptDetail(new Step5ScriptDetailView), m_pages{{WizardPage::description, new Step1DescriptionView},
                                                         {WizardPage::techStack, new Step3TechStackView},
                                                         {WizardPage::outputPath, new Step4OutputPathView},
                                                         {WizardPage::scriptDetail, m_scriptDetail}},
      m_progress(new GenerationProgressView), m_summary(new GenerationSummaryView),
      m_buttons{new Button({}), new Button({}), new Button({}, Button::Kind::primary)}
{
    setWindowTitle(qtTrId("codeGen.scriptWindowTitle"));
    setMinimumSize(600, 550);
    for (WizardStepView* page : m_pages) {
        m_views->addWidget(page);
        connect(page, &WizardStepView::validationChanged, this, &CodeGenerationWindowController::updateButtons);
    }
    m_views->addWidget(m_progress);
    m_views->addWidget(m_summary);

    auto* row = new QHBoxLayout;
    row->setSpacing(Theme::step * 2);
    for (const ButtonPlace place : {leaving, secondary, primary}) {
        row->addWidget(m_buttons[place]);
        connect(m_buttons[place], &Button::clicked, this, [this, place] { press(place); });
    }
    row->insertStretch(secondary);
    m_buttons[primary]->setMinimumWidth(Theme::step * 32);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(QMargins() + Theme::step * 6);
    column->setSpacing(Theme::step * 4);
    column->addWidget(m_steps);
    column->addWidget(m_views, 1);
    column->addLayout(row);
    showStep();
}

CodeGenerationWindowController::~CodeGenerationWindowController()
{
    start(stopRun(), "stopping a generation run");
}

CodeGenerationWindowController::Face CodeGenerationWindowController::face() const
{
    using Self = CodeGenerationWindowController;
    const ButtonRole cancel{QT_TRID_NOOP("common.cancel"), &Self::cancelPressed};
    const ButtonRole back{QT_TRID_NOOP("codeGen.back"), &Self::backPressed};
    const ButtonRole next{m_order.isLast() ? QT_TRID_NOOP("codeGen.generateScript") : QT_TRID_NOOP("codeGen.next"),
                          &Self::nextPressed};
    const char* const close = QT_TRID_NOOP("codeGen.buttonClose");
    // In the order of `State`.
    const Face faces[] = {
        {&page(), {{cancel, m_order.isFirst() ? ButtonRole() : back, next}}},
        {m_progress, {{cancel, {back.title}, {next.title}}}},
        {m_progress,
         {{{close, &Self::cancelPressed}, back, {QT_TRID_NOOP("codeGen.buttonRetry"), &Self::generatePressed}}}},
        {m_summary,
         {{{close, &Self::finish},
           {QT_TRID_NOOP("codeGen.saveLogs"), &Self::saveLogsPressed},
           {QT_TRID_NOOP("codeGen.openFolder"), &Self::openFolderPressed}}}},
    };
    return faces[int(m_state)];
}

void CodeGenerationWindowController::enter(State state)
{
    m_state = state;
    QWidget* view = face().view;
    m_steps->setVisible(state == State::page);
    m_views->setCurrentWidget(view);
    updateButtons();
    (view->focusProxy() ? view : m_buttons[primary])->setFocus();
}

void CodeGenerationWindowController::updateButtons()
{
    const std::array<ButtonRole, 3> roles = face().buttons;
    const bool waitsForInput = m_state == State::page && page().validatesLive() && !page().validate();
    for (const ButtonPlace place : {leaving, secondary, primary}) {
        const auto [title, action] = roles[place];
        m_buttons[place]->setText(title ? qtTrId(title) : QString());
        m_buttons[place]->setVisible(title != nullptr);
        m_buttons[place]->setEnabled(action && !(place == primary && waitsForInput));
    }
}

void CodeGenerationWindowController::press(size_t button)
{
    if (const Action action = face().buttons.at(button).action)
        (this->*action)();
}

void CodeGenerationWindowController::keyPressEvent(QKeyEvent* event)
{
    // A held key would rush through the pages.
    if ((event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) && !event->isAutoRepeat())
        return press(primary);
    WindowController::keyPressEvent(event);
}

void CodeGenerationWindowController::showStep()
{
    page().loadData(m_request);
    m_steps->showStep(m_order);
    enter(State::page);
}

void CodeGenerationWindowController::suggestDescription(const QString& description)
{
    page().saveData(m_request);
    if (!description.isEmpty() && m_request.problemSolving.trimmed().isEmpty()) {
        m_request.problemSolving = description;
        page().loadData(m_request);
    }
}

void CodeGenerationWindowController::nextPressed()
{
    if (QWidget* missing = page().missingInput()) {
        QApplication::beep();
        return missing->setFocus();
    }
    page().saveData(m_request);
    if (m_order.isLast())
        return generatePressed();
    m_order.goOn();
    showStep();
}

void CodeGenerationWindowController::backPressed()
{
    page().saveData(m_request);
    m_order.goBack();
    showStep();
}

void CodeGenerationWindowController::generatePressed()
{
    start(startGeneration(), "generating a script");
}

Task<> CodeGenerationWindowController::startGeneration()
{
    using Kind = WizardRun::Outcome::Kind;
    using Answer = RunDialogs::Answer;
    // After each wait the window is still there as long as the run isn't cancelled.
    for (bool hasSwitched = false;;) {
        const auto run = std::make_shared<WizardRun>(m_request, m_scriptDetail->llmPicker().selected(), *m_progress,
                                                     m_run ? m_run->createdFiles() : CreatedFiles());
        m_run = run;
        if (hasSwitched)
            run->announceModel();
        enter(State::running);
        const WizardRun::Outcome outcome = co_await run->perform();
        if (run->isCancelled())
            co_return;
        if (outcome.kind == Kind::done) {
            m_summary->configure(outcome.stats);
            co_return enter(State::done);
        }
        m_progress->showFailure(outcome.message);
        enter(State::failed);
        if (outcome.kind == Kind::stopped)
            co_return;

        const Answer answer = co_await run->dialogs().askWithLog(RunQuestions::aboutFailure(outcome.message));
        hasSwitched = answer == Answer::otherModel;
        const std::optional<ModelChoice> model =
            hasSwitched ? co_await run->dialogs().showModelPicker(run->model()) : run->model();
        if (answer == Answer::none || !model || run->isCancelled())
            co_return;
        m_scriptDetail->llmPicker().select(*model);
    }
}

Task<> CodeGenerationWindowController::stopRun()
{
    if (m_run)
        co_await m_run->cancel();
}

void CodeGenerationWindowController::cancelPressed()
{
    if (m_state == State::page)
        return finish();
    start(cancelAfterAsking(), "cancelling a generation run");
}

Task<> CodeGenerationWindowController::cancelAfterAsking()
{
    const QPointer self(this);
    const auto answer = co_await ask({.title = qtTrId("codeGen.saveLogsTitle"),
                                      .message = qtTrId("codeGen.saveLogsMessage"),
                                      .choices = {qtTrId("codeGen.saveLogsSave"), qtTrId("codeGen.saveLogsDontSave")}},
                                     this);
    if (!self || !answer)
        co_return;
    const QString log = m_progress->log().toPlainText();
    const QString name = m_request.appName;
    finish();
    if (answer->choice == 0)
        co_await GenerationLog::saveLogToFile(log, name, nullptr);
}

void CodeGenerationWindowController::saveLogsPressed()
{
    start(GenerationLog::saveLogToFile(m_progress->log().toPlainText(), m_request.appName, this), "saving a log");
}

void CodeGenerationWindowController::openFolderPressed()
{
    if (!Desktop::shared().openFile(m_request.outputPath))
        start(warn(qtTrId("codeGen.folderNotOpened"), m_request.outputPath, this), "telling of a missing folder");
}

void CodeGenerationWindowController::finish()
{
    start(stopRun(), "stopping a generation run");
    close();
    Q_EMIT finished();
}
