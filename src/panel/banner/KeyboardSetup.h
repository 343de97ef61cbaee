#pragma once

#include "base/Task.h"

#include <QPointer>
#include <QWidget>

/// Tells what the desktop is about to ask before Quorin can work in other programs, and has it ask. At once over when
/// nothing is open, or the user reads it already. Without a parent it comes unasked: once for good, and it leaves them
/// the keyboard.
Task<> setUpKeyboard(QPointer<QWidget> parent = {});
