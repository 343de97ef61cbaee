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

namespace {

constexpr QSize wantedSize(650, 640);

/// Puts the window below the icon, or above one at the bottom of the screen. If the tray doesn't say where the icon is,
/// the window goes to the right, next to the panel.
QRect placeFor(const QRect& icon)
{
    constexpr int gap = Theme::step * 2;
    const QScreen* screen = icon.isEmpty() ? nullptr : QGuiApplication::screenAt(icon.center());
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    QRect room = screen->availableGeometry();
    const bool isPanelBelow = room.top() == screen->geometry().top() && room.bottom() < screen->geometry().bottom();
    room = room.marginsRemoved(QMargins(gap, gap, gap, gap));
    const bool isBelow = icon.isEmpty() ? !isPanelBelow : icon.center().y() <= room.center().y();
    // Not every desktop panel reserves its space, so keep clear of the icon.
    if (!icon.isEmpty() && isBelow)
        room.setTop(qMax(room.top(), icon.bottom() + gap));
    else if (!icon.isEmpty())
        room.setBottom(qMin(room.bottom(), icon.top() - gap));

    QRect place(QPoint(), wantedSize.boundedTo(room.size()));
    place.moveTopRight(room.topRight());
    if (!isBelow)
        place.moveBottom(room.bottom());
    if (!icon.isEmpty())
        place.moveLeft(qBound(room.left(), icon.center().x() - place.width() / 2, place.left()));
    return place;
}

/// Catches the second click of a double-click. Otherwise, that click would hit the window below, and raise it above the
/// window that has just opened. Stops as soon as the user moves the pointer.
class SecondClickTaker : public QWidget
{
public:
    explicit SecondClickTaker(QWidget* parent)
        : QWidget(parent, Qt::Tool | Qt::BypassWindowManagerHint | Qt::WindowDoesNotAcceptFocus)
    {
        setAttribute(Qt::WA_ShowWithoutActivating);
        setMouseTracking(true);
        setGeometry(-1, -1, 1, 1); // out of sight
        show();
        grabMouse();
        callAfter(std::chrono::milliseconds(QApplication::doubleClickInterval()), this, [this] { end(); });
    }

private:
    void mouseMoveEvent(QMouseEvent*) override
    {
        if ((QCursor::pos() - m_place).manhattanLength() > QGuiApplication::styleHints()->mouseDoubleClickDistance())
            end();
    }
    void end()
    {
        releaseMouse();
        deleteLater();
    }

    const QPoint m_place = QCursor::pos();
};

Task<> goBackTo(std::optional<Application> application, MenuBarPopover::QuickAction then)
{
    const bool isInFront = application && co_await Workspace::shared().activate(*application);
    then(isInFront ? application : std::nullopt);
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
        const QPoint place = PointerWatcher::shared().position();
        if (isVisible() && !StatusItem::shared().geometry().contains(place) && !QApplication::topLevelAt(place))
            userSwitchedAway();
    });
}

void MenuBarPopover::toggle()
{
    // Ignore the second click of a double-click, even if a panel has just taken the keyboard focus.
    if (m_doubleClick.hasExpired()) {
        m_doubleClick.setRemainingTime(QApplication::doubleClickInterval());
        m_shouldStayOpen = isVisible() ? isAsking(*this) : m_sameClick.hasExpired();
    }
    if (m_shouldStayOpen)
        open();
    else if (isVisible())
        closeAndGoBack();
}

void MenuBarPopover::open(bool isForModel)
{
    if (!isVisible()) {
        m_capturedTargetApp = Workspace::shared().frontmostApplication();
        panel().selectSection(isForModel || !CurrentAIService::shared().isAvailable() ? modelSection() : 0);
        const QRect place = placeFor(StatusItem::shared().geometry());
        setFixedSize(place.size());
        move(place.topLeft());
        setFocus(); // rather than a field on a page
        show();
        makeRoomFor(*this);
    } else if (isForModel) {
        panel().selectSection(modelSection());
    }
    bringToFront(*this);
}

SettingsContentView& MenuBarPopover::panel()
{
    if (!m_panel) {
        m_panel = new SettingsContentView;
        connect(m_panel, &SettingsContentView::quitRequested, this,
                [this] { closeAndOpen([this](const auto&) { Q_EMIT quitRequested(); }); });
        connect(m_panel, &SettingsContentView::userGuideRequested, this,
                [this] { closeAndOpen([](const auto&) { UserGuideWindowController::shared().showWindow(); }); });
        auto* column = new QVBoxLayout(this);
        column->setContentsMargins(1, 1, 1, 1);
        column->addWidget(m_panel);
    }
    return *m_panel;
}

bool MenuBarPopover::event(QEvent* event)
{
    if (event->type() == QEvent::WindowDeactivate && isVisible())
        userSwitchedAway();
    return Popover::event(event);
}

void MenuBarPopover::keyPressEvent(QKeyEvent* event)
{
    if (event->matches(QKeySequence::Cancel))
        closeAndGoBack();
    else
        Popover::keyPressEvent(event);
}

void MenuBarPopover::userSwitchedAway()
{
    if (isAsking(*this) || SecretStore::shared().isAsking())
        return;
    close();
    // The click may have been on the icon. The tray only reports that after this window has closed.
    m_sameClick.setRemainingTime(300);
}

std::optional<Application> MenuBarPopover::moveAside()
{
    close();
    m_sameClick = {}; // the window also loses the focus by closing, and that isn't a click
    return m_capturedTargetApp;
}

void MenuBarPopover::closeAndOpen(QuickAction next)
{
    if (isVisible() && geometry().contains(QCursor::pos()))
        new SecondClickTaker(this);
    next(moveAside());
}

void MenuBarPopover::executeQuickAction(QuickAction action)
{
    closeAndOpen([action = std::move(action)](const std::optional<Application>& target) {
        start(goBackTo(target, action), "returning to the active application");
    });
}

void MenuBarPopover::closeAndGoBack()
{
    // Some window managers don't give the keyboard focus to any window after this one closes.
    start(goBackTo(moveAside(), [](const auto&) {}), "returning to the active application");
}
