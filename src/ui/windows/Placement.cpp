/*
 * Finds positions for windows so that dialogs and popovers hide each other as little as possible.
 * The frames of visible ones become obstacles, the edges of these give candidate positions, and
 * the cheapest candidate wins. A new question starts from the middle of the pointer's screen, an
 * open dialog from its current frame. The search takes the window's size as given, so limit the
 * size first.
 */
#include "ui/windows/Placement.h"

#include "platform/PointerWatcher.h"
#include "platform/Workspace.h"
#include "ui/windows/Popover.h"

#include <algorithm>
#include <QApplication>
#include <QDialog>
#include <QScreen>

namespace {

/// The frames of other dialogs and of popovers, each with a gap around it.
QList<QRect> occupiedAreas(const QWidget& newWindow)
{
    constexpr int gap = Theme::step * 2;
    QList<QRect> places;
    for (const QWidget* window : QApplication::topLevelWidgets()) {
        const bool isObstacle = qobject_cast<const QDialog*>(window) || qobject_cast<const Popover*>(window);
        if (isObstacle && window != &newWindow && window->isVisible())
            places.append(window->frameGeometry().adjusted(-gap, -gap, gap, gap));
    }
    return places;
}

/// The position that covers the least. If there are several, it's the one nearest to where the window should be.
QPoint leastCoveringPosition(const QList<QRect>& obstacles, const QRect& preferredGeometry, const QRect& room)
{
    QList<QPoint> corners{preferredGeometry.topLeft()};
    for (const QRect& other : obstacles) {
        // Besides the preferred x, the window can sit right after or right before the obstacle.
        // `right()` is the last column inside, hence the + 1: for an obstacle at x 100 with width
        // 200 and a window of width 150, this gives 300 and -50. In a room that starts at 0, the
        // -50 later becomes 0.
        for (const int x : {preferredGeometry.x(), other.right() + 1, other.left() - preferredGeometry.width()}) {
            for (const int y : {preferredGeometry.y(), other.bottom() + 1, other.top() - preferredGeometry.height()})
                corners.append({x, y});
        }
    }
    // If the window is too large for the screen, at least its title bar stays visible.
    for (QPoint& corner : corners)
        corner = {std::max(room.left(), std::min(corner.x(), room.right() + 1 - preferredGeometry.width())),
                  std::max(room.top(), std::min(corner.y(), room.bottom() + 1 - preferredGeometry.height()))};

    const auto cost = [&](QPoint corner) {
        int covered = 0;
        for (const QRect& other : obstacles) {
            // Without an overlap, this is empty and adds 0. Where obstacles overlap each other,
            // the shared part counts for each of them.
            const QRect shared = other & QRect(corner, preferredGeometry.size());
            covered += shared.width() * shared.height();
        }
        // The covered area decides, and distance only breaks ties: covering 0 pixels at distance
        // 500 beats covering 10 at distance 5.
        return std::pair(covered, (corner - preferredGeometry.topLeft()).manhattanLength());
    };
    return std::ranges::min(corners, {}, cost);
}

} // namespace

QRect availableGeometryAt(QPoint point)
{
    const QScreen* screen = QGuiApplication::screenAt(point);
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    return screen ? screen->availableGeometry() : QRect();
}

void fitToScreen(QWidget& window)
{
    const QSize screen = window.screen()->availableSize();
    // Physical pixels, so 400 x 300 at a ratio of 2 counts as 800 x 600 and passes the test below.
    const QSize pixels = screen * window.screen()->devicePixelRatio();
    if (pixels.width() < 640 || pixels.height() < 480) // while no monitor is on, there's a small substitute
        return;
    const QSize room = screen - QSize(Theme::step * 2, titleBarHeight);
    // The minimum goes down first, because `resize` can't go below it.
    window.setMinimumSize(window.minimumSize().boundedTo(room));
    if (window.testAttribute(Qt::WA_Resized)) // otherwise, the window gets its size from its contents when it opens
        window.resize(window.size().boundedTo(room));
}

QPoint userPosition()
{
    const QPoint pointer = PointerWatcher::shared().position();
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    const QRect window = front ? Workspace::shared().geometry(*front) : QRect();
    const QScreen* screen = window.isEmpty() ? nullptr : QGuiApplication::screenAt(window.center());
    return screen && screen != QGuiApplication::screenAt(pointer) ? window.center() : pointer;
}

QPoint positionNextToQuestions(const QWidget& window, const QRect& preferredGeometry)
{
    return leastCoveringPosition(occupiedAreas(window), preferredGeometry,
                                 availableGeometryAt(preferredGeometry.center()));
}

void placeQuestion(QWidget& question)
{
    if (occupiedAreas(question).isEmpty())
        return;
    if (!question.testAttribute(Qt::WA_Resized))
        question.adjustSize();
    // `move` positions the frame, which doesn't exist yet, so the height includes the guessed
    // title bar.
    QRect middle(0, 0, question.width(), question.height() + titleBarHeight);
    middle.moveCenter(availableGeometryAt(QCursor::pos()).center());
    question.move(positionNextToQuestions(question, middle));
}

void makeRoomFor(const QWidget& popover)
{
    for (QWidget* window : QApplication::topLevelWidgets()) {
        const QRect frame = window->frameGeometry();
        // This test ignores the gap, so a dialog that is merely close to the popover stays where
        // it is.
        if (qobject_cast<QDialog*>(window) && window->isVisible() && !window->isModal() &&
            frame.intersects(popover.geometry()))
            window->move(positionNextToQuestions(*window, frame));
    }
}
