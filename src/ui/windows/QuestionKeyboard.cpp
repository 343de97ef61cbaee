#include "ui/windows/QuestionKeyboard.h"

#include "platform/Workspace.h"
#include "ui/windows/QuestionWindow.h"
#include "ui/windows/WindowController.h"

#include <algorithm>
#include <QApplication>
#include <QWindow>

namespace {
/// A value for `m_previousWindow`: the user was on another workspace, where no window had the keyboard focus.
constexpr quint32 onOtherWorkspace = ~0U;

quint32 activeWindowId()
{
    return Workspace::shared().frontmostApplication().value_or(Application()).window;
}

bool isShown(quint32 window)
{
    return std::ranges::count(Workspace::shared().shownApplications(), window, &Application::window) > 0;
}
} // namespace

QuestionKeyboard::QuestionKeyboard(QDialog& question)
    : QObject(&question), m_question(question), m_activeWindow(activeWindowId()),
      m_previousWindow(isShown(m_activeWindow) ? m_activeWindow : 0),
      m_acceptsKeys(!question.testAttribute(Qt::WA_ShowWithoutActivating))
{
    qApp->installEventFilter(this);
    m_checkTimer.callOnTimeout(this, &QuestionKeyboard::checkFocus);
    m_checkTimer.start(100ms);
}

std::optional<Application> QuestionKeyboard::windowBehind() const
{
    QList<Application> places = Workspace::shared().shownApplications();
    places.removeIf([](const Application& application) {
        const QWidget* const ownWindow = QWidget::find(application.window);
        return ownWindow && (qobject_cast<const QDialog*>(ownWindow) || isAsking(*ownWindow));
    });
    const auto rank = [this](const Application& application) {
        return application.window == m_previousWindow ? 0 : Workspace::shared().isAlwaysOnTop(application) ? 2 : 1;
    };
    const auto best = std::ranges::min_element(places, {}, rank);
    return best == places.end() ? std::nullopt : std::optional(*best);
}

bool QuestionKeyboard::eventFilter(QObject* watched, QEvent* event)
{
    switch (event->type()) {
    case QEvent::WindowActivate:
        if (watched == &m_question)
            callAfter(20ms, this, [this] { checkFocus(); }); // some window managers minimize the other window only now
        return false;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        if (watched != m_question.windowHandle())
            return false;
        if (!m_acceptsKeys && !m_openingTime.hasExpired()) {
            start(returnFocus(), "giving the keyboard back");
            return true;
        }
        m_acceptsKeys = true;
        return false;
    case QEvent::KeyPress:
    case QEvent::InputMethod:
        if (m_acceptsKeys || !m_question.isActiveWindow())
            return false;
        m_checkCount = 0; // if keys keep coming, the user is typing for another window
        return true;
    default:
        return false;
    }
}

void QuestionKeyboard::checkFocus()
{
    const QWindow* const window = m_question.windowHandle();
    if (!window || !window->isVisible() || isAsking(m_question))
        return;
    const quint32 front = activeWindowId();
    const bool hasChanged = front != std::exchange(m_activeWindow, front);
    const QWidget* const ownWindow = QWidget::find(front);
    const bool isParent = ownWindow && ownWindow == m_question.parentWidget();
    if (m_question.isActiveWindow()) {
        // The question accepts keys once it has kept the focus for a few checks. If it only inherited the focus, it
        // first tries to give it back: another window may have closed, and some window managers (icewm, fluxbox) give
        // the focus to every new window.
        const bool hasInheritedFocus =
            !m_acceptsKeys && (!m_openingTime.hasExpired() || (m_previousWindow && !isShown(m_previousWindow)));
        if (++m_checkCount > (hasInheritedFocus ? 20 : 3)) // no other window has taken the focus
            m_acceptsKeys = true;
        else if (hasInheritedFocus)
            start(returnFocus(), "giving the keyboard back");
    } else if (hasChanged) {
        if (isParent) // the parent may get the focus from a double-click, but can't use it
            bringToFront(m_question);
    } else if (ownWindow == &m_question) { // Qt may wrongly believe that the parent has the focus
        m_question.activateWindow();
    } else if (!isParent) {
        // Quorin's panels only borrow the focus, and may paste text into the question.
        const bool isPanel = ownWindow && !qobject_cast<const WindowController*>(ownWindow);
        if (!isPanel && std::exchange(m_checkCount, 0) > 0)
            m_acceptsKeys = m_question.isModal();
        if (front != m_previousWindow)
            m_previousWindow = isShown(front) ? front : isShown(m_question.winId()) ? 0 : onOtherWorkspace;
    }
}

Task<> QuestionKeyboard::returnFocus() const
{
    // Another window may already have the focus without Qt knowing.
    const quint32 front = activeWindowId();
    if (front && front != m_question.winId())
        co_return;
    if (const std::optional<Application> behind = windowBehind())
        co_await Workspace::shared().activate(*behind);
}
