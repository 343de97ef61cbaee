#pragma once

#include "base/Task.h"

#include <QPointer>
#include <QWidget>

/// Explains what the desktop is about to ask before Quorin can work in other programs, and then has it ask. Returns at
/// once if everything is allowed, or if the explanation is already open. Without a parent, which means that the user
/// didn't ask, the explanation is shown only once, and doesn't take the keyboard focus.
Task<> setUpKeyboard(QPointer<QWidget> parent = {});
