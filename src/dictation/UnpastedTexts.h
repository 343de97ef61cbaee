#pragma once

#include "base/Task.h"

/// Shows a text that no window has taken. One alert has all of them until the user has closed it: the clipboard holds
/// only the last.
Task<> showUnpasted(QString text, bool isOnClipboard, bool isLate);
