#pragma once

#include "base/Task.h"

#include <xcb/xcb.h>

/// Waits until the window's program has handled everything that was sent to it so far, or seems to hang. Doesn't wait
/// for programs that don't answer pings. Don't call it again before it has ended.
Task<> untilCaughtUp(xcb_window_t window);
