#pragma once

#include <QList>
#include <xcb/xcb.h>

class X11Connection;

/// Menus and dialogs, which receive the keys instead of the window that they belong to.
namespace X11Popups {
/// Whether any application shows a menu, or a notification that looks like one.
bool isMenuOpen(X11Connection& server);
/// Whether the active window is a dialog that this window waits for.
bool isDialogOpen(X11Connection& server, xcb_window_t window);
} // namespace X11Popups
