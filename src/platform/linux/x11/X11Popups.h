#pragma once

#include <QList>
#include <xcb/xcb.h>

class X11Connection;

/// Menus and dialogs, which receive the keys instead of the window that they belong to.
namespace X11Popups {
/// The open menus of all applications.
QList<xcb_window_t> menus(X11Connection& server);
/// Whether the active window is a dialog that this window waits for.
bool isDialogOpen(X11Connection& server, xcb_window_t window);
} // namespace X11Popups
