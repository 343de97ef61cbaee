#pragma once

#include "ui/Theme.h"

#include <QRect>

class QWidget;

/// The height of a title bar: a guess, since only a window that is shown has one.
constexpr int titleBar = Theme::step * 8;

/// Where windows may lie on the screen that has this point, or else on the primary one.
QRect screenRoomAt(QPoint point);

/// Makes a window that is about to open no larger than its screen has room for, even if its contents then have less
/// than they want.
void fitToScreen(QWidget& window);

/// On the screen where the user writes: the pointer, or the middle of the window in front where the pointer has been
/// left on another screen.
QPoint pointOfWork();

/// The place nearest to the wanted one where the window covers no question and no `Popover`, or else as little of them
/// as it can.
QPoint placeBesideQuestions(const QWidget& window, const QRect& wanted);

/// For a question that isn't modal, before it is shown. It will lie on top of everything, so it goes beside the other
/// questions and any `Popover`; where the screen is too small for that, it covers as little of them as it can.
void placeQuestion(QWidget& question);

/// Moves the questions aside that cover a popover which has just opened, as `placeQuestion` does.
void makeRoomFor(const QWidget& popover);
