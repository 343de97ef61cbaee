#include "ui/windows/Placement.h"

#include <algorithm>
#include <QGuiApplication>
#include <QScreen>

QRect screenRoomAt(QPoint point)
{
    const QScreen* screen = QGuiApplication::screenAt(point);
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    return screen ? screen->availableGeometry() : QRect();
}

QRect placeClearOf(const QList<QRect>& others, const QRect& wanted, const QRect& room)
{
    QList<QPoint> corners{wanted.topLeft()};
    for (const QRect& other : others) {
        for (const int x : {wanted.x(), other.right() + 1, other.left() - wanted.width()}) {
            for (const int y : {wanted.y(), other.bottom() + 1, other.top() - wanted.height()})
                corners.append({x, y});
        }
    }
    // A window that is larger than the room keeps its title bar in it.
    for (QPoint& corner : corners)
        corner = {std::max(room.left(), std::min(corner.x(), room.right() + 1 - wanted.width())),
                  std::max(room.top(), std::min(corner.y(), room.bottom() + 1 - wanted.height()))};

    const auto cost = [&](QPoint corner) {
        int covered = 0;
        for (const QRect& other : others) {
            const QRect shared = other & QRect(corner, wanted.size());
            covered += shared.width() * shared.height();
        }
        return std::pair(covered, (corner - wanted.topLeft()).manhattanLength());
    };
    return {std::ranges::min(corners, {}, cost), wanted.size()};
}
