#include "ui/windows/QuestionWindow.h"

#include "base/EitherStop.h"
#include "platform/Notifier.h"
#include "platform/SessionLock.h"
#include "platform/Workspace.h"
#include "ui/windows/Attention.h"
#include "ui/windows/FloatingPanel.h"
#include "ui/windows/Placement.h"
#include "ui/windows/QuestionKeyboard.h"
#include "ui/windows/WindowController.h"

#include <algorithm>
#include <QAccessible>
#include <QApplication>
#include <QWindow>

namespace {

std::stop_source userLeft;

void keepAbove(QWidget& window, const QWidget& other)
{
    // Otherwise, each control of a parent would get a native window, too.
    QCoreApplication::setAttribute(Qt::AA_DontCreateNativeWidgetSiblings);
    window.winId(); // creates the native window
    window.windowHandle()->setTransientParent(other.windowHandle());
}

bool hasVisibleParent(const QDialog& dialog)
{
    return dialog.parentWidget() && dialog.parentWidget()->isVisible();
}

Task<> notifyAbout(QPointer<QDialog> question)
{
    const QString name = question->accessibleName().isEmpty() ? question->windowTitle() : question->accessibleName();
    return Notifier::shared().show(QGuiApplication::applicationDisplayName(), name.section(u'\n', 0, 0), [question] {
        if (question) {
            QuestionKeyboard::of(*question).expectUser();
            bringToFront(*question);
        }
    });
}

Task<> raise(QPointer<QDialog> question)
{
    const bool isRaised = co_await Workspace::shared().raise(quint32(question->winId()));
    // Screen readers only read the window with the keyboard focus.
    if (question && question->isVisible() && (!isRaised || QAccessible::isActive()))
        co_await notifyAbout(question);
}

/// Whether the dialog is the desktop's own file chooser, whose window Qt doesn't know.
bool isDesktopDialog(const QWidget& dialog)
{
    return dialog.testAttribute(Qt::WA_DontShowOnScreen);
}

/// Returns false as soon as the window starts to close.
bool isOpenQuestion(const QWidget* window)
{
    return qobject_cast<const QDialog*>(window) && window->isVisible() &&
           (isDesktopDialog(*window) || window->windowHandle()->isVisible());
}

/// The newest open question on top of a window, or the window itself. The next question has to go on top of that one:
/// with two modal windows next to each other, some window managers (metacity, xfwm4) leave the keyboard focus with the
/// parent.
const QWidget& topmostAbove(const QWidget& window)
{
    const QWidget* topmost = &window;
    for (const QDialog* question : window.findChildren<QDialog*>(Qt::FindDirectChildrenOnly)) {
        if (isOpenQuestion(question))
            topmost = question;
    }
    return *topmost;
}

/// Blocks the parent of a question that isn't modal, until the returned widget is deleted.
QWidget* newBlocker(QDialog& question)
{
    auto* const blocker = new QWidget(question.parentWidget(), Qt::Dialog);
    blocker->setAttribute(Qt::WA_DontShowOnScreen);
    blocker->setWindowModality(Qt::WindowModal);
    keepAbove(*blocker, topmostAbove(*question.parentWidget()));
    blocker->show();
    keepAbove(question, *blocker);
    return blocker;
}

/// Returns the widget that blocks the parent, which has to be deleted when the dialog closes. Null if there's no such
/// widget.
QWidget* show(QDialog& dialog)
{
    if (Attention::isTypingElsewhere())
        dialog.setAttribute(Qt::WA_ShowWithoutActivating);
    const bool avoidsFocus = dialog.testAttribute(Qt::WA_ShowWithoutActivating);
    new QuestionKeyboard(dialog);
    const bool hasParent = hasVisibleParent(dialog);
    const bool isModal =
        hasParent && !avoidsFocus; // Qt always gives modal windows the focus, whatever their attributes
    dialog.setWindowModality(isModal ? Qt::WindowModal : Qt::NonModal);
    dialog.setWindowFlag(Qt::WindowStaysOnTopHint, !isModal);
    fitToScreen(dialog);
    if (!isModal)
        placeQuestion(dialog);
    if (avoidsFocus) {
        QWidget* const blocker = hasParent ? newBlocker(dialog) : nullptr;
        dialog.show();
        start(raise(&dialog), "raising a question");
        return blocker;
    }
    if (isModal) {
        keepAbove(dialog, topmostAbove(*dialog.parentWidget()));
        dialog.show();
        return nullptr;
    }
    // A panel is also always on top, and some window managers (metacity) would leave it above the question. The
    // question can't be the panel's child, because it may stay open longer.
    if (const FloatingPanel* panel = FloatingPanel::shown())
        keepAbove(dialog, *panel);
    bringToFront(dialog);
    return nullptr;
}

/// Set while a closed question is returning the keyboard focus.
constexpr char isReturningFocus[] = "isGoingBack";

/// The window that should get the keyboard focus after this question. The window manager may choose badly: xfwm4 skips
/// tool windows, and picks whatever is on top, even another question.
std::optional<Application> windowBelow(const QDialog& question)
{
    const QWidget* const parent = question.parentWidget();
    if (parent && parent->isVisible())
        return isAsking(*parent) ? std::nullopt : std::optional(Application{.window = quint32(parent->winId())});
    return QuestionKeyboard::of(question).windowBehind();
}

} // namespace

void setUserPresent(bool isPresent)
{
    if (isPresent)
        userLeft = std::stop_source();
    else
        userLeft.request_stop();
}

bool isAsking(const QWidget& window)
{
    return std::ranges::any_of(QApplication::topLevelWidgets(), [&](const QWidget* other) {
        if (!isOpenQuestion(other) && !other->property(isReturningFocus).toBool())
            return false;
        const QWindow* parent = other->windowHandle()->transientParent();
        while (parent && parent != window.windowHandle()) // there may be a blocker in between
            parent = parent->transientParent();
        return parent || other->parentWidget() == &window;
    });
}

std::optional<Application> applicationBehindQuestion()
{
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const auto* const question = front ? qobject_cast<QDialog*>(QWidget::find(front->window)) : nullptr;
    const QWidget* const focus = question ? question->focusWidget() : nullptr;
    if (!question || question->isModal() || (focus && focus->testAttribute(Qt::WA_InputMethodEnabled)))
        return std::nullopt;
    return QuestionKeyboard::of(*question).windowBehind();
}

TopQuestions& TopQuestions::shared()
{
    static auto* const instance = new TopQuestions;
    return *instance;
}

Task<> showUntilClosed(QPointer<QDialog> dialog, std::stop_token stop)
{
    const std::stop_token left = userLeft.get_token();
    const EitherStop anyStop(stop, left);
    const std::stop_source finished; // `reject` only hides visible dialogs
    const EitherStop anyEnd(anyStop.token(), finished.get_token());
    if (SessionLock::shared().isLocked()) {
        dialog->setAttribute(Qt::WA_ShowWithoutActivating); // the user unlocks the screen by typing
        QObject::connect(dialog, &QDialog::finished, dialog, [finished]() mutable { finished.request_stop(); });
    }
    QPointer<QWidget> blocker;
    if (co_await mayShow(dialog.data(), anyEnd.token())) {
        blocker = show(*dialog);
        if (!dialog->isModal())
            Q_EMIT TopQuestions::shared().opened();
    }

    const std::stop_source closed;
    const auto close = [dialog, closed]() mutable {
        closed.request_stop();
        if (dialog)
            dialog->hide();
    };
    const std::stop_callback stopped(stop, close);
    const std::stop_callback closeWhenLeft(left, close);
    std::optional<Application> windowToActivate;
    while (dialog && dialog->isVisible()) {
        if (isDesktopDialog(*dialog)) {
            if (co_await happened(dialog.data(), &QDialog::finished, forever, closed.get_token()) && dialog) {
                Attention::noteAnswer();
                windowToActivate = windowBelow(*dialog);
            }
            continue;
        }
        QWindow* const window = dialog->windowHandle();
        QObject connectionScope;
        QObject::connect(window, &QWindow::visibleChanged, &connectionScope, [&] {
            // Check the real focus, because Qt thinks that a field's list of suggestions has it.
            const std::optional<Application> front = Workspace::shared().frontmostApplication();
            const bool hadKeyboard = front && front->window == window->winId() && !left.stop_requested();
            windowToActivate = hadKeyboard ? windowBelow(*dialog) : std::nullopt;
            dialog->setProperty(isReturningFocus, windowToActivate.has_value());
            if (hadKeyboard)
                Attention::noteAnswer();
        });
        co_await happened(window, &QWindow::visibleChanged, forever);
    }
    delete blocker;
    // Wait until the focus has moved. Otherwise, it could be taken from a window that the caller opens next.
    if (windowToActivate)
        co_await Workspace::shared().activate(*windowToActivate);
    if (dialog) {
        dialog->setProperty(isReturningFocus, false);
        dialog->deleteLater();
    }
}
