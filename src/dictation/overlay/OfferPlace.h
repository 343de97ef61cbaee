#pragma once

#include <optional>
#include <QRect>

class QWidget;

/// Where to put a card that opens on its own. It covers as little as possible of what the user may want to click or
/// read in Quorin's windows, and if there's room, it's beside another program's active window. The preferred place is
/// at the top, because people write further down. Otherwise, it's as low as possible, because answers grow downward.
/// Returns nothing if the card would cover a question.
std::optional<QPoint> placeForOffer(const QWidget& card, const QRect& availableArea);
