/*
 * Runs the cycle of asking for a plan, waiting, and showing the plan or a failure. `askForPlan`
 * starts `waitForPlan`, which waits until the picker is ready, calls the subclass's `makePlan`,
 * and applies the update it returns. A stop token per request keeps an outdated one from touching
 * the view. `addPlan` has to come before any request, because `showStatus` uses the plan's widget.
 */
#include "wizard/plans/PlanView.h"

#include "base/Error.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "ui/controls/PasteableTextView.h"
#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/WaitReasonLabel.h"
#include "wizard/LLMPickerView.h"

#include <QVBoxLayout>

using namespace Qt::StringLiterals;

PlanView::PlanView(const QString& title, const QString& subtitle, const Texts& texts)
    : WizardStepView(title, subtitle), m_texts(texts), m_spinner(new Spinner), m_statusLabel(new Label),
      m_feedback(new PasteableTextView(qtTrId("codeGen.feedbackPlaceholder"))),
      m_picker(LLMPickerView::boundToSettings())
{
    column().setSpacing(Theme::step * 3);
    m_statusLabel->setMinimumWidth(1); // otherwise, a long error message from a server would widen the window
    m_feedback->setFixedHeight(Theme::step * 18);
}

void PlanView::addPlan(QWidget* plan)
{
    // Set here because `showStatus` at the end of this method needs it.
    column().addWidget(m_planView = plan, 1);
    QBoxLayout* status = addRow();
    status->setSpacing(Theme::step * 2);
    status->addWidget(m_spinner);
    status->addWidget(m_statusLabel, 1);
    column().addWidget(new WaitReasonLabel(m_spinner));
    QBoxLayout* row = addRow();
    // With stretch factors of 3 and 2, the feedback gets about three fifths of the row and the
    // picker the rest.
    row->setStretchFactor(addField(qtTrId("codeGen.feedbackOptional"), m_feedback, {}, row), 3);
    row->setStretchFactor(addField(qtTrId("llmPicker.tryDifferent"), m_picker, {}, row), 2);
    setFocusProxy(m_feedback);
    showStatus({}, false);
}

QWidget* PlanView::missingInput() const
{
    // While waiting, even an existing plan counts as missing, because it may be about to be
    // replaced.
    return m_isWaiting || !hasPlan() ? m_feedback : nullptr;
}

void PlanView::askForPlan(const QString& status)
{
    // A stop source can't be reset once it has been stopped, so each request gets a new one.
    std::exchange(m_request, {}).request_stop();
    showStatus(status, true);
    start(waitForPlan(m_request.get_token()), "asking for a plan");
}

void PlanView::cancelRequest()
{
    m_request.request_stop();
    // Needed here because a stopped `waitForPlan` returns without resetting the status.
    showStatus({}, false);
}

Task<> PlanView::waitForPlan(std::stop_token stop)
{
    // After each `co_await`, the view still exists unless a stop has been requested.
    while (!stop.stop_requested() && !m_picker->isReady())
        co_await happened(m_picker, &LLMPickerView::stateChanged, forever, stop);
    if (stop.stop_requested())
        co_return;

    // Kept untrimmed, to be compared with the field once the plan is there.
    const QString feedback = m_feedback->toPlainText();
    Update update;
    // Used if the request succeeds without a usable plan; an Error replaces it with its own
    // message.
    QString reason = qtTrId("codeGen.regenerateModelInstructions");
    try {
        update = co_await makePlan(feedback.trimmed(), m_picker->selected(), stop);
    } catch (const Error& error) {
        reason = firstCharacters(error.message().simplified(), 240);
    }
    if (stop.stop_requested())
        co_return;
    if (!update) {
        logLine(u"❌ A planning request didn't return a plan"_s);
        co_return showStatus(qtTrId(m_texts.failure) + u' ' + reason, false);
    }
    // Comes before `showStatus`, whose signal makes others check whether there's a plan.
    update();
    if (m_feedback->toPlainText() == feedback) // otherwise, the user has typed more in the meantime
        m_feedback->clear();
    showStatus({}, false);
}

void PlanView::showStatus(const QString& text, bool isWaiting)
{
    // Has to be set before the signal below, because `missingInput` reads it.
    m_isWaiting = isWaiting;
    m_planView->setEnabled(!isWaiting);
    m_spinner->setVisible(isWaiting);
    m_statusLabel->setText(text);
    m_statusLabel->setTone(isWaiting ? Label::Tone::secondary : Label::Tone::warning);
    m_statusLabel->setVisible(!text.isEmpty());
    Q_EMIT validationChanged();
}
