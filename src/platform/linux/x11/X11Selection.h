#pragma once

#include "base/Task.h"

#include <xcb/xcb.h>

/// The programs that own what was copied ("CLIPBOARD") or selected ("PRIMARY").
namespace X11Selection {
xcb_window_t ownerOf(const char* selection);
/// Waits until the previous owner knows that it has lost the selection. To find out, it's sent another request, which
/// some programs no longer answer.
Task<> untilReleased(const char* selection, xcb_window_t owner);

/// The process that created this window, or 0 if that can't be determined.
quint32 processOf(xcb_window_t window);
/// The part of the ID that all windows of a program share.
xcb_window_t programOf(xcb_window_t window);
bool belongToSameProgram(xcb_window_t one, xcb_window_t other);
/// Whether a selection with this owner is from the program with this window. Some programs, such as Alacritty, use
/// another connection for their selections, and thus look like two programs.
bool isOwnedBy(xcb_window_t window, xcb_window_t owner);

/// Whether Quorin really owns the selection. Qt may believe that even if the X server has refused.
bool isOurs(const char* selection);
} // namespace X11Selection
