#pragma once

#include "ui/Theme.h"

#include <QRect>

class QWidget;

/// A guess, because windows only get a title bar when they're shown.
constexpr int titleBarHeight = Theme::step * 8;

/// The area for windows on the screen with this point or, if there's none, on the primary screen.
QRect availableGeometryAt(QPoint point);

/// Limits the size of a window that is about to open, so that it fits on its screen. Its contents may get less space
/// than they need.
void fitToScreen(QWidget& window);

/// A point on the screen where the user is working: the pointer, or if that is on a different screen from the active
/// window, the center of that window.
QPoint userPosition();

/// The nearest position at which the window doesn't cover a question or a `Popover`. If there isn't one, it covers as
/// little of them as possible.
QPoint positionNextToQuestions(const QWidget& window, const QRect& preferredGeometry);

/// Places a question that isn't modal, before it's shown. It will be on top of everything, so it goes next to other
/// questions and popovers. If the screen is too small for that, it covers as little of them as possible.
void placeQuestion(QWidget& question);

/// Moves questions aside that cover a popover which has just opened.
void makeRoomFor(const QWidget& popover);
