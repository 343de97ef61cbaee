/*
 * Keeps at most one project window and decides whether a request reuses it, replaces it or has to
 * wait. A description that the window doesn't accept joins a queue. When the window sends
 * `finished`, it's dropped, and the next description in the queue opens a new one. The text of a
 * window that was closed before its run is kept apart from the queue.
 */
#include "wizard/CodeGenerationController.h"

#include "config/Settings.h"
#include "ui/windows/QuestionWindow.h"
#include "wizard/CodeGenerationWindowController.h"

#include <QWindow>

using namespace Qt::StringLiterals;

namespace {
Task<> showBetaDisclaimerIfNeeded(QPointer<QWidget> window)
{
    const QString suppressedKey = u"Quorin_CodeGeneration_SuppressDisclaimer"_s;
    SettingsFile& settings = Settings::shared().file();
    if (settings.value<bool>(suppressedKey))
        co_return;
    // Wait until the window is active. Before that, it may not be in place yet, and the question couldn't open on top
    // of it.
    if (!window->isActiveWindow())
        co_await happened(window->windowHandle(), &QWindow::activeChanged, CodeGenerationController::activationTimeout);
    // During the wait, the window may have been deleted, hidden, or covered by another question.
    if (!window || !window->isVisible() || isAsking(*window))
        co_return;
    const auto answer = co_await ask({.title = qtTrId("beta.disclaimerTitle"),
                                      .message = qtTrId("beta.disclaimerMessage"),
                                      .choices = {qtTrId("beta.disclaimerUnderstand")},
                                      .cancel = {},
                                      .style = Alert::Style::warning,
                                      .checkBox = qtTrId("beta.disclaimerDontShowAgain")},
                                     window);
    // Without the check mark nothing is stored, so the notice returns the next time a hidden
    // window is opened.
    if (answer && answer->isChecked)
        settings.setValue(suppressedKey, true);
}
} // namespace

CodeGenerationController& CodeGenerationController::shared()
{
    // It isn't deleted, so no destructor runs while the program exits.
    static auto* const instance = new CodeGenerationController;
    return *instance;
}

void CodeGenerationController::endProject()
{
    // After a double-click, the window would send `finished` twice.
    QObject::disconnect(m_window, &CodeGenerationWindowController::finished, nullptr, nullptr);
    // The pointer is cleared at once, so that a new window can be created right away. The old one
    // is deleted later because this can run inside its own signal.
    std::exchange(m_window, nullptr)->deleteLater();
}

void CodeGenerationController::showCodeGenerationWindow(QString description, bool autoSelectScript)
{
    // Without a new description, keep an unfinished project, because the user may want to continue or retry it.
    const bool canReplace =
        m_window &&
        (m_window->isDone() || ((m_window->hasFailed() || m_window->wasAbandoned()) && !description.isEmpty()));
    if (canReplace && !isAsking(*m_window)) {
        // Must be read before endProject() clears the pointer.
        if (m_window->wasAbandoned())
            m_abandonedDescription = m_window->description();
        endProject();
    }
    if (!m_window) {
        // Projects that wait go first. The abandoned text is used when there are none, and only
        // once.
        if (description.isEmpty())
            description = m_nextDescriptions.isEmpty() ? std::exchange(m_abandonedDescription, {})
                                                       : m_nextDescriptions.takeFirst();
        m_window = new CodeGenerationWindowController;
        QObject::connect(m_window, &CodeGenerationWindowController::finished, [this] {
            endProject();
            if (!m_nextDescriptions.isEmpty())
                showCodeGenerationWindow();
        });
    }
    const bool wasHidden = !m_window->isVisible();
    if (autoSelectScript)
        m_window->handleGenerationTypeChanged(GenerationType::script);
    // If the window takes the text, nothing is queued. If it already has another one, the text
    // waits, but the same text isn't queued twice.
    if (!description.isEmpty() && !m_window->suggestDescription(description) &&
        !m_nextDescriptions.contains(description)) {
        m_nextDescriptions << description;
        m_window->logNextRequest(description);
    }
    m_window->showWindow();
    // Bringing a visible window to the front doesn't show the notice again.
    if (wasHidden && !isAsking(*m_window))
        start(showBetaDisclaimerIfNeeded(m_window.get()), "showing the disclaimer for generated code");
}

QStringList CodeGenerationController::unfinishedDescriptions() const
{
    // The order is the current project, the abandoned one, then the queue. Either of the first two
    // can be empty, so empty texts are removed at the end.
    QStringList descriptions = QStringList{m_abandonedDescription} + m_nextDescriptions;
    if (m_window && !m_window->isDone())
        descriptions.prepend(m_window->description());
    descriptions.removeAll(QString());
    return descriptions;
}

Task<> CodeGenerationController::shutDown()
{
    if (m_window)
        co_await m_window->stopRun();
}
