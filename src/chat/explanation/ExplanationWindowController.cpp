/*
 * Keeps one window for all explanation sessions and refills its column of code, changed code,
 * answers and question field. A new session resets the panes and then takes the same path as a
 * follow-up, so its first answer is simply one with an empty question. Questions leave through
 * `followUpAsked`, and the row must later be released by showing an answer or restoring the
 * question.
 */
#include "chat/explanation/ExplanationWindowController.h"

#include "chat/explanation/AnswersPane.h"
#include "chat/explanation/CodePane.h"
#include "chat/explanation/FollowUpRow.h"

#include <QScreen>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

ExplanationWindowController::ExplanationWindowController()
    : WindowController(u"explanation"_s, {650, 600}), m_code(new CodePane), m_modifiedCode(new CodePane),
      m_answers(new AnswersPane), m_followUp(new FollowUpRow)
{
    setMinimumSize(450, 400);
    // Unless the user has moved the window, put it at the right edge of the screen, beside the text it explains.
    if (const QRect available = screen()->availableGeometry(); !testAttribute(Qt::WA_Moved))
        move(std::max(available.left(), available.right() - width() - 40),
             std::max(available.top(), available.center().y() - height() / 2 - 50));

    auto* layout = new QVBoxLayout(this);
    // Put the answers' scroll bar into the margin, so that all panes are aligned.
    const int scrollBar = m_answers->scrollBarWidth();
    for (QWidget* pane : std::initializer_list<QWidget*>{m_code, m_modifiedCode, m_followUp})
        pane->setContentsMargins(0, 0, scrollBar, 0);
    // The layout gives up the scroll bar's width at the right, and the other panes add it back as
    // their own margin. With a 14-pixel bar, only the answers reach 14 pixels further, and the bar
    // fills that strip.
    layout->setContentsMargins(Theme::step * 5, Theme::step * 3, Theme::step * 5 - scrollBar, Theme::step * 4);
    layout->setSpacing(Theme::step * 3);
    layout->addWidget(m_code);
    layout->addWidget(m_modifiedCode);
    layout->addWidget(m_answers, 1);
    layout->addWidget(m_followUp);
    setQuestionField(m_followUp);
    connect(m_followUp, &FollowUpRow::asked, this, &ExplanationWindowController::followUpAsked);
}

void ExplanationWindowController::closeEvent(QCloseEvent* event)
{
    Q_EMIT closed();
    WindowController::closeEvent(event);
}

void ExplanationWindowController::showExplanation(const QString& code, const ExplanationAnswer& answer,
                                                  const ExplanationStyle& style)
{
    m_isProse = style.isProse;
    setWindowTitle(style.windowTitle);
    m_code->setTitle(m_isProse ? Symbol::document : Symbol::code, style.codeHeaderTitle);
    m_code->setCode(code, m_isProse);
    m_modifiedCode->setTitle(Symbol::edit, style.modifiedHeaderTitle);
    m_answers->begin(style.explanationHeaderTitle);
    // Hide this first: showFollowUp() shows the pane for changed code but never hides it, so code
    // from the previous session would stay on the screen.
    m_modifiedCode->hide();
    m_followUp->resume();
    showFollowUp({}, answer);
}

void ExplanationWindowController::showFollowUp(const QString& question, const ExplanationAnswer& answer)
{
    if (!answer.modifiedCode.isEmpty()) { // otherwise, keep the last code: the user may want to copy it
        m_modifiedCode->setCode(answer.modifiedCode, m_isProse);
        m_modifiedCode->show();
    }
    m_answers->add(question, answer);
    m_followUp->showLoading(false);
    if (isVisible() && !isMinimized())
        showWithoutActivating();
}

void ExplanationWindowController::showLoading()
{
    m_followUp->showLoading(true);
}

void ExplanationWindowController::restoreQuestion(const QString& question)
{
    // Ending the loading state also clears the row's pending question, without which the row would
    // refuse to send again.
    m_followUp->showLoading(false);
    m_followUp->putBack(question);
}
