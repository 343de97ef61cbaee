#pragma once

#include <QList>
#include <QRect>

/// Where windows may lie on the screen that has this point, or else on the primary one.
QRect screenRoomAt(QPoint point);

/// The place inside `room` nearest to `wanted` at which a window covers none of the `others`, or else as little of them
/// as it can.
QRect placeClearOf(const QList<QRect>& others, const QRect& wanted, const QRect& room);
