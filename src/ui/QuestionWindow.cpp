#include "ui/QuestionWindow.h"

#include "platform/Workspace.h"
#include "ui/FloatingPanel.h"
#include "ui/WindowController.h"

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

void show(QDialog& dialog)
{
    QWidget* parent = dialog.parentWidget();
    const bool coversParent = parent && parent->isVisible();
    dialog.setWindowModality(coversParent ? Qt::WindowModal : Qt::NonModal);
    dialog.setWindowFlag(Qt::WindowStaysOnTopHint, !coversParent);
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

/// xfwm4 passes over tool windows when it looks for the next one to get the keyboard.
void giveKeyboardBack(QWidget* parent)
{
    if (parent && parent->windowType() == Qt::Tool && parent->isVisible() && !isAsking(*parent))
        bringToFront(*parent);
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
    if (!stop.stop_requested() && !left.stop_requested())
        show(*dialog);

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
        co_await happened(window, &QWindow::visibleChanged, 24h);
    }
    if (!dialog)
        co_return;
    if (hadKeyboard && !left.stop_requested())
        giveKeyboardBack(dialog->parentWidget());
    dialog->deleteLater();
}
