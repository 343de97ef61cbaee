#include "platform/linux/x11/X11Popups.h"

#include "platform/linux/x11/X11Connection.h"

#include <algorithm>

namespace {
/// Visible windows that the window manager doesn't manage, such as menus and tooltips.
QList<xcb_window_t> popups(X11Connection& server)
{
    // Popups are directly on the screen, and other windows are in the window manager's frame. Send all requests before
    // waiting for the first reply, because a desktop has hundreds of these windows.
    QList<std::pair<xcb_window_t, xcb_get_window_attributes_cookie_t>> asked;
    for (const xcb_window_t window : server.childrenOf(server.root()))
        asked.emplace_back(window, xcb_get_window_attributes(server.get(), window));
    QList<xcb_window_t> found;
    for (const auto& [window, cookie] : asked) {
        const auto attributes = server.ask(xcb_get_window_attributes_reply, cookie);
        if (attributes && attributes->override_redirect && attributes->map_state == XCB_MAP_STATE_VIEWABLE)
            found << window;
    }
    return found;
}

bool isMenu(X11Connection& server, xcb_window_t popup)
{
    // Chromium uses the last one, and GTK the first one in its menu bars.
    constexpr const char* menus[] = {"_NET_WM_WINDOW_TYPE_DROPDOWN_MENU", "_NET_WM_WINDOW_TYPE_POPUP_MENU",
                                     "_NET_WM_WINDOW_TYPE_MENU"};
    const QList<quint32> types = server.numbers(popup, "_NET_WM_WINDOW_TYPE");
    // Qt 6 gives its menus the type of a normal window.
    return types == QList{server.atom("_NET_WM_WINDOW_TYPE_NORMAL")} ||
           std::ranges::any_of(menus, [&](const char* type) { return types.contains(server.atom(type)); });
}
} // namespace

bool X11Popups::isMenuOpen(X11Connection& server)
{
    return std::ranges::any_of(popups(server), [&](xcb_window_t popup) { return isMenu(server, popup); });
}

bool X11Popups::isDialogOpen(X11Connection& server, xcb_window_t window)
{
    xcb_window_t dialog = server.activeWindow();
    if (dialog == window || !server.numbers(dialog, "_NET_WM_STATE").contains(server.atom("_NET_WM_STATE_MODAL")))
        return false;
    // A question, such as whether to replace a file, belongs to another dialog.
    for (int depth = 0; depth < 3 && dialog != XCB_NONE && dialog != window; ++depth)
        dialog = server.number(dialog, "WM_TRANSIENT_FOR").value_or(XCB_NONE);
    return window != XCB_NONE && dialog == window;
}
