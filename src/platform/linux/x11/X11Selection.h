#pragma once

#include "base/Task.h"

#include <xcb/xcb.h>

/// The programs that hold what was copied ("CLIPBOARD") or marked ("PRIMARY").
namespace X11Selection {
xcb_window_t ownerOf(const char* selection);
/// Whether a program holds it and answers soon. Qt would wait for one that hangs, and the user with it.
Task<bool> answers(const char* selection);

/// Ends when the one that has just lost it knows: it is asked for it all the same. Not every program answers then.
Task<> untilGivenUp(const char* selection, xcb_window_t owner);

/// The process with this window; 0 when that can't be told.
quint32 processOf(xcb_window_t window);
/// The number that all windows of a program have in front.
xcb_window_t programOf(xcb_window_t window);
bool areOfOneProgram(xcb_window_t one, xcb_window_t other);
/// Whether the program with this window holds it.
bool belongsTo(const char* selection, xcb_window_t window);

/// Qt can believe that it holds the selection when the X server has refused it.
bool isOurs(const char* selection);
} // namespace X11Selection
