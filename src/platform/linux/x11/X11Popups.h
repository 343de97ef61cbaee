#pragma once

#include <QList>
#include <xcb/xcb.h>

class X11Connection;

/// Visible windows that the window manager doesn't manage, such as menus and tooltips.
namespace X11Popups {
QList<xcb_window_t> all(X11Connection& server);
bool isMenu(X11Connection& server, xcb_window_t popup);
/// The open menus of all applications.
QList<xcb_window_t> menus(X11Connection& server);
} // namespace X11Popups
