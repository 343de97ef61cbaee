#include "ui/windows/WindowController.h"

#include "config/Settings.h"
#include "platform/KeyWatcher.h"
#include "platform/Notifier.h"
#include "platform/SessionLock.h"
#include "platform/Workspace.h"
#include "ui/windows/Placement.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QPointer>
#include <QWindow>

using namespace Qt::StringLiterals;

namespace {
Task<> activate(quint32 window)
{
    co_await Workspace::shared().activate({.window = window});
}

Task<> raise(QPointer<QWidget> window, QString news)
{
    if (co_await Workspace::shared().raise(quint32(window->winId())) || !window || !window->isVisible())
        co_return;
    co_await Notifier::shared().show(QGuiApplication::applicationDisplayName(),
                                     news.isEmpty() ? window->windowTitle() : news, [window] {
                                         if (window)
                                             bringToFront(*window);
                                     });
}

Task<> showOnceUnlocked(QPointer<QWidget> window, QString news)
{
    if (co_await mayShow(window))
        showWithoutActivating(*window, news);
}

/// Whether the screen is locked. If it is, the window opens once the screen is unlocked.
bool waitsForUnlock(QWidget& window, const QString& news = {})
{
    const bool isLocked = SessionLock::shared().isLocked();
    if (isLocked)
        start(showOnceUnlocked(&window, news), "showing a window after the screen was locked");
    return isLocked;
}
} // namespace

Task<bool> mayShow(QPointer<QWidget> window, std::stop_token stop)
{
    if (window && window->isHidden())
        window->setAttribute(Qt::WA_WState_ExplicitShowHide, false); // set again if `hide` is called
    const auto isStillNeeded = [&] {
        return window && !stop.stop_requested() &&
               !(window->isHidden() && window->testAttribute(Qt::WA_WState_ExplicitShowHide));
    };
    while (isStillNeeded() && SessionLock::shared().isLocked())
        co_await sleepFor(500ms, stop);
    co_return isStillNeeded();
}

void bringToFront(QWidget& window)
{
    if (waitsForUnlock(window))
        return;
    if (KeyWatcher::shared().isHoldKeyDown()) // the user's next sentence is for another window
        return showWithoutActivating(window);
    window.setWindowState(window.windowState() & ~Qt::WindowMinimized);
    window.show();
    if (window.testAttribute(Qt::WA_DontShowOnScreen)) // the desktop's own file chooser has opened instead
        return;
    window.raise();
    window.activateWindow();
    // The window manager may ignore Qt's request, to keep programs from stealing the focus.
    start(activate(quint32(window.winId())), "giving a window the keyboard");
}

void showWithoutActivating(QWidget& window, const QString& news)
{
    if (waitsForUnlock(window, news))
        return;
    window.winId(); // creates the native window
    QWindow& handle = *window.windowHandle();
    if (window.isMinimized()) {
        // Window managers activate a window when they restore it, so replace it with a new one. Until that exists, its
        // new state keeps Qt from showing it.
        window.hide();
        handle.destroy();
        handle.setWindowStates(window.windowState() & ~Qt::WindowMinimized);
    }
    // This does the same as `WA_ShowWithoutActivating`, which Qt only reads when it creates the native window.
    handle.setProperty("_q_showWithoutActivating", true);
    window.show();
    handle.setProperty("_q_showWithoutActivating", false);
    start(raise(&window, news), "raising a window");
}

WindowController::WindowController(const QString& name, QSize defaultSize) : m_positionKey(name + u"WindowPlace"_s)
{
    const QString savedGeometry = Settings::shared().file().value<QString>(m_positionKey);
    if (!restoreGeometry(QByteArray::fromBase64(savedGeometry.toLatin1())))
        resize(defaultSize);
    m_minuteTimer.callOnTimeout(this, [this] {
        const QDate today = QDate::currentDate();
        updateTimes(std::exchange(m_today, today) != today);
    });
}

void WindowController::showWindow()
{
    bringToFront(*this);
    if (m_firstField)
        m_firstField->setFocus();
}

void WindowController::showAfterWait(const Attention& attention)
{
    if (attention.isUserWaiting())
        showWindow();
    else
        showWithoutActivating();
}

void WindowController::setFirstField(QWidget* field)
{
    m_firstField = field;
    field->setFocus(); // so that it also has the focus if the window opens without the focus and is clicked later
}

void WindowController::setQuestionField(QWidget* field)
{
    setFirstField(field);
    m_forwardsTyping = true;
}

void WindowController::keyPressEvent(QKeyEvent* event)
{
    const bool isTyped = !event->text().isEmpty() && event->text().front().isPrint() &&
                         !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
    if (!m_forwardsTyping || m_firstField->hasFocus() || !(isTyped || event->matches(QKeySequence::Paste)))
        return QWidget::keyPressEvent(event);
    m_firstField->setFocus();
    QCoreApplication::sendEvent(focusWidget(), event);
}

void WindowController::inputMethodEvent(QInputMethodEvent* event)
{
    if (!m_forwardsTyping)
        return;
    QWidget* const field = m_firstField->focusProxy() ? m_firstField->focusProxy() : m_firstField;
    QCoreApplication::sendEvent(field, event);
    // Wait, because the input method is still finishing its word, and moving the focus would interrupt it.
    if (!event->commitString().isEmpty())
        QMetaObject::invokeMethod(field, qOverload<>(&QWidget::setFocus), Qt::QueuedConnection);
}

void WindowController::setVisible(bool isVisible)
{
    if (isVisible && isHidden()) {
        if (testAttribute(Qt::WA_Moved) && !QGuiApplication::screenAt(frameGeometry().center()))
            move(positionNextToQuestions(*this, frameGeometry())); // its monitor has been unplugged
        fitToScreen(*this);
    }
    if (isVisible && !m_minuteTimer.isActive()) {
        m_today = QDate::currentDate();
        m_minuteTimer.start(1min);
    } else if (!isVisible) {
        m_minuteTimer.stop();
    }
    QWidget::setVisible(isVisible);
}

void WindowController::moveEvent(QMoveEvent* event)
{
    QWidget::moveEvent(event);
    savePosition();
}

void WindowController::resizeEvent(QResizeEvent* event)
{
    QWidget::resizeEvent(event);
    savePosition();
}

void WindowController::savePosition()
{
    if (!isVisible())
        return;
    setAttribute(Qt::WA_Moved); // otherwise, the window manager chooses a new place when the window reopens
    Settings::shared().file().setValue(m_positionKey, QString::fromLatin1(saveGeometry().toBase64()));
}
