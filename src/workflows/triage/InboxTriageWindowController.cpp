/*
 * Runs a triage and shows its progress and outcome by swapping the single content widget of the
 * window. Each run gets its own stop token, which is triggered when the window closes or another
 * run starts. After waiting, a run checks its token before it touches the window, so an outdated
 * run can't replace newer content. The replies belong to the window and not to the content, so
 * their state survives the swap.
 */
#include "workflows/triage/InboxTriageWindowController.h"

#include "actions/ActionCoordinator.h"
#include "ai/AIServiceError.h"
#include "ui/labels/CenteredLabel.h"
#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"
#include "ui/labels/SymbolView.h"
#include "ui/labels/WaitReasonLabel.h"
#include "workflows/triage/InboxTriageContentView.h"
#include "workflows/triage/InboxTriageController.h"

#include <QShortcut>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {
constexpr int statusIconSize = Theme::step * 8;

// The stretches above and below keep the icon and the sentence in the vertical centre. The notice
// takes ownership of the icon.
QWidget* newNotice(QWidget* icon, const QString& sentence)
{
    auto* message = new CenteredLabel(sentence, Theme::Text::body, Label::Tone::secondary);
    auto* notice = new QWidget;
    auto* column = new QVBoxLayout(notice);
    column->setContentsMargins(Theme::step * 12, 0, Theme::step * 12, 0);
    column->setSpacing(Theme::step * 3);
    column->addStretch();
    column->addWidget(icon, 0, Qt::AlignHCenter);
    column->addWidget(message);
    column->addStretch();
    return notice;
}

QWidget* newWaitNotice()
{
    QWidget* notice = newNotice(new Spinner(statusIconSize), qtTrId("triage.reading"));
    auto* column = static_cast<QVBoxLayout*>(notice->layout());
    auto* reason = new WaitReasonLabel;
    reason->setAlignment(Qt::AlignCenter);
    // The column holds a stretch, the icon, the message and another stretch, so index 3 puts the
    // reason between the message and the last stretch.
    column->insertWidget(column->count() - 1, reason);
    return notice;
}

QWidget* newProblemNotice(const QString& sentence)
{
    return newNotice(new SymbolView(Symbol::warning, statusIconSize, Theme::Color::warning), sentence);
}

QWidget* newView(const InboxTriageResult& result, TriageReplies& replies)
{
    // No groups means that there was nothing to sort. The number of listed emails then tells an
    // empty inbox from one without open emails.
    if (!result.categories.isEmpty())
        return new InboxTriageContentView(result, replies);
    return newNotice(new SymbolView(Symbol::mail, statusIconSize, Theme::Color::iconTint),
                     result.scannedCount == 0 ? qtTrId("triage.emptyInbox")
                                              : qtTrId("triage.allRead").arg(result.scannedCount));
}
} // namespace

InboxTriageWindowController& InboxTriageWindowController::shared()
{
    // Never deleted, so the window isn't destroyed after the application object when the program
    // exits.
    static auto* const instance = new InboxTriageWindowController(ActionCoordinator::shared());
    return *instance;
}

InboxTriageWindowController::InboxTriageWindowController(ActionCoordinator& coordinator)
    : WindowController(u"inboxTriage"_s, {700, 640}), m_coordinator(coordinator), m_replies(coordinator)
{
    setWindowTitle(qtTrId("triage.windowTitle"));
    setMinimumSize(520, 400);
    // Installs itself as the window's layout, which setContent() relies on.
    new QVBoxLayout(this);
    new QShortcut(QKeySequence::Cancel, this, this, &QWidget::close);
}

Task<> InboxTriageWindowController::showTriage(std::stop_token closeRequested)
{
    const std::stop_callback closing(closeRequested, [this] { close(); });
    // A stop source can't be reset after a stop, so each run needs a new one. The token is taken
    // after the exchange and kept locally, because the next run replaces m_triage while this one
    // is still waiting.
    std::exchange(m_triage, {}).request_stop();
    const std::stop_token stop = m_triage.get_token();
    setContent(newWaitNotice());
    showWindow();
    try {
        const InboxTriageResult result = co_await InboxTriageController::triageInbox(&m_coordinator, stop);
        if (!stop.stop_requested())
            setContent(newView(result, m_replies));
    } catch (const AIServiceError& error) {
        if (stop.stop_requested())
            co_return;
        // A stop of this run has already returned above, so the request was cancelled in some
        // other way. The window then closes instead of reporting a problem.
        if (error.kind == AIServiceError::Kind::cancelled)
            close();
        else
            setContent(newProblemNotice(qtTrId("triage.noModel").arg(error.message())));
    } catch (const Error& error) {
        if (!stop.stop_requested())
            setContent(newProblemNotice(error.message()));
    }
}

void InboxTriageWindowController::closeEvent(QCloseEvent* event)
{
    m_triage.request_stop();
    WindowController::closeEvent(event);
}

void InboxTriageWindowController::setContent(QWidget* content)
{
    // Deletes the old content at once, together with its cards. On the first call, there is
    // nothing to delete.
    delete std::exchange(m_content, content);
    layout()->addWidget(content);
}
