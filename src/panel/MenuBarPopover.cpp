#include "panel/MenuBarPopover.h"

#include "ai/CurrentAIService.h"
#include "base/Task.h"
#include "guide/UserGuideWindowController.h"
#include "panel/SettingsContentView.h"
#include "panel/SettingsSection.h"
#include "platform/PointerWatcher.h"
#include "platform/SecretStore.h"
#include "platform/StatusItem.h"
#include "platform/Workspace.h"
#include "ui/windows/Placement.h"
#include "ui/windows/QuestionWindow.h"
#include "ui/windows/WindowController.h"

#include <QApplication>
#include <QKeyEvent>
#include <QScreen>
#include <QStyleHints>
#include <QVBoxLayout>
#include <QWindow>

namespace {

constexpr QSize preferredSize(650, 640);

/// Returns where the window goes: below the icon, or above it if the icon is at the bottom of the screen. If the tray
/// doesn't say where the icon is, the window goes to the right, next to the panel.
QRect geometryFor(const QRect& icon)
{
    constexpr int gap = Theme::step * 2;
    const QScreen* screen = icon.isEmpty() ? nullptr : QGuiApplication::screenAt(icon.center());
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    QRect availableArea = screen->availableGeometry();
    const bool isPanelBelow =
        availableArea.top() == screen->geometry().top() && availableArea.bottom() < screen->geometry().bottom();
    availableArea = availableArea.marginsRemoved(QMargins(gap, gap, gap, gap));
    const bool isBelow = icon.isEmpty() ? !isPanelBelow : icon.center().y() <= availableArea.center().y();
    // Not every desktop panel reserves its space, so keep clear of the icon.
    if (!icon.isEmpty() && isBelow)
        availableArea.setTop(qMax(availableArea.top(), icon.bottom() + gap));
    else if (!icon.isEmpty())
        availableArea.setBottom(qMin(availableArea.bottom(), icon.top() - gap));

    QRect geometry(QPoint(), preferredSize.boundedTo(availableArea.size()));
    geometry.moveTopRight(availableArea.topRight());
    if (!isBelow)
        geometry.moveBottom(availableArea.bottom());
    if (!icon.isEmpty())
        geometry.moveLeft(qBound(availableArea.left(), icon.center().x() - geometry.width() / 2, geometry.left()));
    return geometry;
}

/// Catches the second click of a double-click. Otherwise, that click would hit the window below, and raise it above the
/// window that has just opened. Stops as soon as the user moves the pointer.
class SecondClickCatcher : public QWidget
{
public:
    explicit SecondClickCatcher(QWidget* parent)
        : QWidget(parent, Qt::Tool | Qt::BypassWindowManagerHint | Qt::WindowDoesNotAcceptFocus)
    {
        setAttribute(Qt::WA_ShowWithoutActivating);
        setMouseTracking(true);
        setGeometry(-1, -1, 1, 1); // out of sight
        show();
        grabMouse();
        callAfter(std::chrono::milliseconds(QApplication::doubleClickInterval()), this, [this] {
            releaseMouse();
            deleteLater();
        });
    }

private:
    bool hasMoved(const QMouseEvent& event) const
    {
        return (event.globalPosition().toPoint() - m_place).manhattanLength() >
               QGuiApplication::styleHints()->mouseDoubleClickDistance();
    }
    void mouseMoveEvent(QMouseEvent* event) override
    {
        if (hasMoved(*event))
            releaseMouse();
    }
    /// While Quorin is busy, it notices too late that the pointer has moved, and also gets the next click. That one is
    /// for the window under the pointer.
    void mouseReleaseEvent(QMouseEvent* event) override
    {
        const QPointF place = event->globalPosition();
        QWindow* const window = hasMoved(*event) ? QGuiApplication::topLevelAt(place.toPoint()) : nullptr;
        if (!window)
            return;
        callAfter(0ms, window, [window, place, button = event->button()] {
            const QPointF local = window->mapFromGlobal(place);
            QMouseEvent press(QEvent::MouseButtonPress, local, place, button, button, Qt::NoModifier);
            QMouseEvent release(QEvent::MouseButtonRelease, local, place, button, Qt::NoButton, Qt::NoModifier);
            QCoreApplication::sendEvent(window, &press);
            QCoreApplication::sendEvent(window, &release);
        });
    }

    const QPoint m_place = QCursor::pos();
};

Task<> activateAndRun(std::optional<Application> application, MenuBarPopover::QuickAction action)
{
    const bool isActive = application && co_await Workspace::shared().activate(*application);
    action(isActive ? application : std::nullopt);
}

} // namespace

MenuBarPopover& MenuBarPopover::shared()
{
    static auto* const instance = new MenuBarPopover;
    return *instance;
}

MenuBarPopover::MenuBarPopover() : Popover(Theme::Color::window)
{
    // Don't keep the window on top: while it asks for an API key, the user gets that key from another window.
    setWindowFlags(Qt::Tool | Qt::FramelessWindowHint);
    setWindowTitle(QGuiApplication::applicationDisplayName());
    setFocusPolicy(Qt::ClickFocus);
    // Clicking the desktop or a panel doesn't take the keyboard focus from this window, so also watch for clicks.
    connect(&PointerWatcher::shared(), &PointerWatcher::pressed, this, [this] {
        const QPoint pointer = PointerWatcher::shared().position();
        if (isVisible() && !StatusItem::shared().geometry().contains(pointer) && !QApplication::topLevelAt(pointer))
            closeUnlessAsking();
    });
}

void MenuBarPopover::toggle()
{
    // Ignore the second click of a double-click, even if a panel has just taken the keyboard focus.
    if (m_doubleClick.hasExpired()) {
        m_doubleClick.setRemainingTime(QApplication::doubleClickInterval());
        m_shouldStayOpen = isVisible() ? isAsking(*this) : m_justClosed.hasExpired();
    }
    if (m_shouldStayOpen)
        open();
    else if (isVisible())
        closeAndRestoreFocus();
}

void MenuBarPopover::open(bool showsModelPage)
{
    if (!isVisible()) {
        m_capturedTargetApp = Workspace::shared().frontmostApplication();
        content().selectSection(showsModelPage || !CurrentAIService::shared().isAvailable() ? modelSectionIndex() : 0);
        const QRect newGeometry = geometryFor(StatusItem::shared().geometry());
        setFixedSize(newGeometry.size());
        move(newGeometry.topLeft());
        setFocus(); // rather than a field on a page
        show();
        makeRoomFor(*this);
    } else if (showsModelPage) {
        content().selectSection(modelSectionIndex());
    }
    bringToFront(*this);
}

SettingsContentView& MenuBarPopover::content()
{
    if (!m_content) {
        m_content = new SettingsContentView;
        connect(m_content, &SettingsContentView::quitRequested, this,
                [this] { closeAndOpen([this](const auto&) { Q_EMIT quitRequested(); }); });
        connect(m_content, &SettingsContentView::userGuideRequested, this,
                [this] { closeAndOpen([](const auto&) { UserGuideWindowController::shared().showWindow(); }); });
        auto* column = new QVBoxLayout(this);
        column->setContentsMargins(1, 1, 1, 1);
        column->addWidget(m_content);
    }
    return *m_content;
}

bool MenuBarPopover::event(QEvent* event)
{
    if (event->type() == QEvent::WindowDeactivate && isVisible())
        closeUnlessAsking();
    return Popover::event(event);
}

void MenuBarPopover::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Cancel))
        closeAndRestoreFocus();
    else
        Popover::keyPressEvent(event);
}

void MenuBarPopover::closeUnlessAsking()
{
    if (isAsking(*this) || SecretStore::shared().isAsking())
        return;
    close();
    // If the user clicked the icon, the tray only reports that after this window has closed.
    m_justClosed.setRemainingTime(300);
}

std::optional<Application> MenuBarPopover::moveAside()
{
    close();
    m_justClosed = {}; // the user didn't close it by clicking elsewhere
    return m_capturedTargetApp;
}

void MenuBarPopover::closeAndOpen(QuickAction next)
{
    if (isVisible() && geometry().contains(QCursor::pos()))
        new SecondClickCatcher(this);
    next(moveAside());
}

void MenuBarPopover::executeQuickAction(QuickAction action)
{
    closeAndOpen([action = std::move(action)](const std::optional<Application>& target) {
        start(activateAndRun(target, action), "returning to the active application");
    });
}

void MenuBarPopover::closeAndRestoreFocus()
{
    // Some window managers don't give the keyboard focus to any window after this one closes.
    start(activateAndRun(moveAside(), [](const auto&) {}), "returning to the active application");
}
