#include "ui/windows/QuickActionProgressController.h"

#include "ui/labels/WaitReason.h"
#include "ui/windows/QuickActionProgressWindow.h"

#include <QApplication>
#include <QDialog>
#include <QWindow>

namespace {
/// All controllers that want to show their progress. The last one uses the window.
QList<QuickActionProgressController*>& requests()
{
    static auto* const list = new QList<QuickActionProgressController*>;
    return *list;
}

/// The question with the keyboard focus, if there is one.
QWindow* currentQuestion()
{
    const auto* dialog = qobject_cast<QDialog*>(QApplication::activeWindow());
    return dialog && dialog->isVisible() ? dialog->windowHandle() : nullptr;
}
} // namespace

void QuickActionProgressController::show(const QString& message)
{
    if (isCancelled())
        return;
    requests().removeOne(this);
    requests().append(this);
    updateMessage(message);
}

void QuickActionProgressController::updateMessage(const QString& message)
{
    m_message = message;
    if (requests().endsWith(this))
        refreshWindow();
}

void QuickActionProgressController::hide()
{
    if (requests().removeOne(this))
        refreshWindow();
}

void QuickActionProgressController::cancel()
{
    hide();
    // Use a copy, because the request may end and destroy this object before the call returns.
    std::stop_source(m_stop).request_stop();
}

void QuickActionProgressController::refreshWindow()
{
    static auto* const window = [] {
        auto* created = new QuickActionProgressWindow;
        QObject::connect(created, &QuickActionProgressWindow::cancelPressed, [] {
            if (!requests().isEmpty())
                requests().last()->cancel();
        });
        QObject::connect(qApp, &QGuiApplication::focusWindowChanged, created, refreshWindow);
        QObject::connect(&WaitReason::shared(), &WaitReason::changed, created, refreshWindow);
        return created;
    }();
    // The window is on top of everything, so hide it while it would cover a question.
    const QWindow* question = currentQuestion();
    if (question)
        QObject::connect(question, &QObject::destroyed, window, refreshWindow, Qt::QueuedConnection);
    if (question || requests().isEmpty())
        window->hide();
    else
        window->showMessage(requests().last()->m_message, WaitReason::shared().text());
}
