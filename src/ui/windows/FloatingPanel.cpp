#include "ui/windows/FloatingPanel.h"

#include "platform/PointerWatcher.h"
#include "platform/Workspace.h"
#include "ui/windows/Placement.h"
#include "ui/windows/Popover.h"
#include "ui/windows/QuestionWindow.h"
#include "ui/windows/WindowController.h"

#include <QApplication>
#include <QKeyEvent>
#include <QWindow>

namespace {
Task<> returnFocusTo(std::optional<Application> application)
{
    if (application)
        co_await Workspace::shared().activate(*application);
}
} // namespace

FloatingPanel* FloatingPanel::shown()
{
    for (QWidget* window : QApplication::topLevelWidgets()) {
        if (auto* panel = qobject_cast<FloatingPanel*>(window); panel && panel->isVisible() && panel->m_hasKeyboard)
            return panel;
    }
    return nullptr;
}

Task<> FloatingPanel::cancelOpenPanel()
{
    FloatingPanel* const panel = shown();
    if (Popover* const popover = Popover::inFront()) {
        std::optional<Application> application = popover->moveAside();
        if (panel) { // the popover was opened on top of the panel
            application = panel->m_application;
            panel->makeRoom();
        }
        if (application)
            co_await Workspace::shared().activate(*application);
    } else if (panel) {
        co_await panel->closeAndReturnFocus(&FloatingPanel::makeRoom);
    } else if (const std::optional<Application> application = applicationBehindQuestion()) {
        co_await Workspace::shared().activate(*application);
    }
}

FloatingPanel::FloatingPanel(int cornerRadius) : DynamicBackgroundView(Theme::Color::window, cornerRadius)
{
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint);
    setFocusPolicy(Qt::ClickFocus);
    connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, &FloatingPanel::handleClick);
    connect(&m_nextKey, &NextKey::pressed, this, &FloatingPanel::moveAside);
}

void FloatingPanel::open(QPoint position, std::optional<Application> application)
{
    if (FloatingPanel* other = shown(); other && other != this)
        other->makeRoom();
    m_application = std::move(application);
    m_hasMovedAside = false;
    m_hasKeyboard = true;
    move(position);
    winId(); // creates the window, which isn't visible yet if the screen has been locked in the meantime
    windowHandle()->installEventFilter(this);
    bringToFront(*this);
}

void FloatingPanel::dismiss()
{
    if (!isVisible())
        return;
    hide();
    // Some window managers don't give the keyboard focus to any window. Wait a moment, because a window that is just
    // opening may take it.
    callAfter(150ms, qApp, [application = m_application] {
        if (!shown() && !Workspace::shared().frontmostApplication())
            start(returnFocusTo(application), "giving the keyboard back");
    });
}

void FloatingPanel::cancel()
{
    start(closeAndReturnFocus(&FloatingPanel::hideAsCancelled), "closing a panel");
}

Task<> FloatingPanel::returnFocus()
{
    m_hasKeyboard = false;
    m_nextKey.await();
    return returnToApplication();
}

bool FloatingPanel::eventFilter(QObject* watched, QEvent* event)
{
    if (event->type() == QEvent::MouseButtonPress)
        m_lastClick = static_cast<QMouseEvent*>(event)->timestamp();
    return DynamicBackgroundView::eventFilter(watched, event);
}

void FloatingPanel::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Cancel))
        cancel();
    else
        DynamicBackgroundView::keyPressEvent(event);
}

void FloatingPanel::mousePressEvent(QMouseEvent* event)
{
    DynamicBackgroundView::mousePressEvent(event);
    if (m_hasKeyboard)
        return;
    // The click was meant for the text below the panel.
    moveAside();
    start(returnToApplication(), "giving the keyboard back");
}

void FloatingPanel::closeEvent(QCloseEvent*)
{
    FloatingPanel::cancel(); // keeps what the user has typed
}

void FloatingPanel::handleClick(quint64 time)
{
    // Ignore clicks on the panel's own buttons: they may have made it shrink, so that it's no longer under the pointer.
    // While one of Quorin's windows has grabbed the pointer, clicks don't belong to other windows, either.
    if (time == m_lastClick || mouseGrabber())
        return;
    // The user may have to do something elsewhere before they can answer, such as starting Ollama.
    if (!isVisible() || isAsking(*this))
        return;
    // Ignore clicks on Quorin's other windows, which may be part of the panel's work.
    const QWidget* ownWindow = QApplication::topLevelAt(PointerWatcher::shared().position());
    if (ownWindow && !(m_application && ownWindow->winId() == m_application->window))
        return;
    if (m_isWorking)
        moveAside();
    else
        hideAsCancelled();
}

void FloatingPanel::moveAside()
{
    if (std::exchange(m_hasMovedAside, true))
        return;
    const QPoint pointer = PointerWatcher::shared().position();
    const QRect room = availableGeometryAt(pointer);
    const QPoint farCorner = room.bottomRight() - rect().bottomRight();
    move(pointer.x() > room.center().x() ? room.left() : farCorner.x(),
         pointer.y() > room.center().y() ? room.top() : farCorner.y());
}

void FloatingPanel::hideAsCancelled()
{
    hide();
    Q_EMIT cancelled();
}

void FloatingPanel::makeRoom()
{
    if (!m_isWorking)
        return hideAsCancelled();
    m_hasKeyboard = false;
    moveAside();
}

Task<> FloatingPanel::closeAndReturnFocus(void (FloatingPanel::*close)())
{
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const bool hasUserLeft = front && front != m_application && front->window != winId() && !isAsking(*this);
    (this->*close)();
    if (!hasUserLeft)
        co_await returnToApplication();
}

Task<> FloatingPanel::returnToApplication()
{
    return returnFocusTo(m_application);
}
