#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <functional>

/// What is selected in the application in front; empty when nothing is, or when the pasteboard couldn't be put back
/// afterwards. After a stop, an application that hasn't copied yet gets only another moment. `whenSlow` is called
/// when it has had the keys for a moment and probably has nothing to copy; from then on it needn't stay in front.
Task<QString> captureSelectedText(Application frontmost, std::function<void()> whenSlow = {},
                                  std::stop_token stop = {});
