#pragma once

#include <QRect>

/// Where a card that comes unasked covers nothing of Quorin's windows that the user may want to click or, if there is
/// room, to read. Else it lies at the upper edge: people write further down.
QPoint placeForOffer(const QWidget& card, const QRect& room);
