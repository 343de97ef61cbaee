#pragma once

#include "base/Task.h"

/// Shows a text that no window has taken, below an explanation, which may be empty. One alert has all of them until the
/// user has closed it: the clipboard holds only the last.
Task<> showUnpasted(QString text, QString explanation, bool isLate);
