#pragma once

#include <optional>
#include <QRect>

class QWidget;

/// Where a card that comes unasked covers nothing that shows of Quorin's windows and that the user may want to click
/// or, if there is room, to read: at the upper edge, since people write further down, else as low as it can, since
/// answers grow down. Nowhere if it would cover a question.
std::optional<QPoint> placeForOffer(const QWidget& card, const QRect& room);
