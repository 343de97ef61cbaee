#pragma once

#include "base/Task.h"
#include "platform/Application.h"
#include "platform/Selection.h"

#include <functional>

/// What's selected in the active application. Empty if nothing is selected, or if the clipboard couldn't be restored
/// afterward. After a stop, this only waits another moment for an application that hasn't copied yet. `onSlow` is
/// called if the application has had the keystroke for a moment, but probably has nothing to copy. From then on, the
/// application doesn't have to stay active.
Task<Selection> captureSelectedText(Application frontmost, std::function<void()> onSlow = {},
                                    std::stop_token stop = {});
