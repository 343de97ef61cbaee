#include "ui/windows/QuestionWindow.h"

#include "platform/Workspace.h"
#include "ui/windows/Attention.h"
#include "ui/windows/FloatingPanel.h"
#include "ui/windows/Placement.h"
#include "ui/windows/WindowController.h"

#include <algorithm>
#include <QApplication>
#include <QWindow>

namespace {

std::stop_source userLeft;

void keepAbove(QDialog& dialog, const QWidget& window)
{
    dialog.winId(); // makes the handle
    dialog.windowHandle()->setTransientParent(window.windowHandle());
}

bool hasVisibleParent(const QDialog& dialog)
{
    return dialog.parentWidget() && dialog.parentWidget()->isVisible();
}

void show(QDialog& dialog)
{
    QWidget* parent = dialog.parentWidget();
    const bool coversParent = hasVisibleParent(dialog);
    dialog.setWindowModality(coversParent ? Qt::WindowModal : Qt::NonModal);
    dialog.setWindowFlag(Qt::WindowStaysOnTopHint, !coversParent);
    if (Attention::isElsewhere())
        dialog.setAttribute(Qt::WA_ShowWithoutActivating);
    if (!coversParent)
        placeQuestion(dialog);
    if (!coversParent && dialog.testAttribute(Qt::WA_ShowWithoutActivating)) {
        dialog.show();
        return start(Workspace::shared().raise(quint32(dialog.winId())), "raising a window");
    }
    if (!coversParent) {
        // A panel lies on top as well, and some window managers (metacity) would leave it there. The question is not
        // its child, since it may outlast it.
        if (const FloatingPanel* panel = FloatingPanel::shown())
            keepAbove(dialog, *panel);
        return bringToFront(dialog);
    }

    // Two modal windows over one parent would leave the keyboard with that parent (metacity, xfwm4): the second covers
    // the first instead.
    QWidget* other = QApplication::activeModalWidget();
    if (other && other->parentWidget() == parent)
        keepAbove(dialog, *other);
    dialog.show();
}

bool isQuestionOpen()
{
    return std::ranges::any_of(QApplication::topLevelWidgets(), [](const QWidget* window) {
        return qobject_cast<const QDialog*>(window) && window->isVisible();
    });
}

/// Where the window manager would choose badly. xfwm4 passes over tool windows, and takes the next window that lies on
/// top: that may be another question, which the user's next Return would answer.
Task<> giveKeyboardBack(QWidget* parent, std::optional<Application> before)
{
    if (parent && parent->isVisible()) {
        if (parent->windowType() == Qt::Tool && !isAsking(*parent))
            bringToFront(*parent);
    } else if (before && isQuestionOpen()) {
        co_await Workspace::shared().activate(*before);
    }
}

} // namespace

void setUserPresent(bool present)
{
    if (present)
        userLeft = std::stop_source();
    else
        userLeft.request_stop();
}

bool isAsking(const QWidget& window)
{
    return std::ranges::any_of(QApplication::topLevelWidgets(), [&](const QWidget* other) {
        if (!qobject_cast<const QDialog*>(other) || !other->isVisible())
            return false;
        const QWindow* const below = other->windowHandle()->transientParent();
        return other->parentWidget() == &window || (below && below == window.windowHandle());
    });
}

Task<> showUntilClosed(QPointer<QDialog> dialog, std::stop_token stop)
{
    const std::stop_token left = userLeft.get_token();
    std::optional<Application> before;
    if (!stop.stop_requested() && !left.stop_requested()) {
        if (!hasVisibleParent(*dialog))
            before = Workspace::shared().frontmostApplication();
        show(*dialog);
    }

    const auto close = [dialog] {
        if (dialog)
            dialog->hide();
    };
    const std::stop_callback stopped(stop, close);
    const std::stop_callback deserted(left, close);
    bool hadKeyboard = false;
    while (dialog && dialog->isVisible()) {
        QWindow* const window = dialog->windowHandle();
        const QObject waiting;
        QObject::connect(window, &QWindow::visibleChanged, &waiting,
                         [&] { hadKeyboard = QGuiApplication::focusWindow() == window; });
        co_await happened(window, &QWindow::visibleChanged, forever);
    }
    if (!dialog)
        co_return;
    dialog->deleteLater();
    // Awaited, or it could take the keyboard from a window that the caller opens next.
    if (hadKeyboard && !left.stop_requested())
        co_await giveKeyboardBack(dialog->parentWidget(), before);
}
