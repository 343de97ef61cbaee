#pragma once

#include "base/Task.h"

#include <xcb/xcb.h>

/// Ends when the window's program has got to all that was sent to it until now, or seems to hang. At once for one that
/// answers no pings. One call at a time.
Task<> untilCaughtUp(xcb_window_t window);
