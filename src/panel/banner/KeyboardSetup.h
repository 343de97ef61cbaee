#pragma once

#include "base/Task.h"

#include <QPointer>
#include <QWidget>

/// Explains which permissions Quorin needs to work in other programs, and then requests them from the desktop. Returns
/// immediately if everything is allowed, or if the explanation is already open. Without a parent, which means that the
/// user didn't ask, the explanation is shown only once, and doesn't take the keyboard focus.
Task<> setUpKeyboard(QPointer<QWidget> parent = {});
