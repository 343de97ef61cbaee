/*
 * Walks the root's children from the top down and strikes off each screen that a click-receiving
 * window contains, until no screen is left or a managed window turns up. The server is asked anew
 * on each call, and a window that vanishes between two requests is skipped.
 */
#include "platform/linux/x11/X11Cover.h"

#include "platform/linux/x11/X11Connection.h"
#include "platform/linux/x11/X11Screen.h"

#include <algorithm>
#include <QGuiApplication>
#include <ranges>
#include <xcb/shape.h>

namespace {
/// The frames of many window managers also bypass the window manager.
bool isFrame(X11Connection& server, xcb_window_t window, int depth = 2)
{
    if (server.number(window, "WM_STATE"))
        return true;
    // With the default depth of 2, the search ends at the window's grandchildren.
    return depth > 0 && std::ranges::any_of(server.childrenOf(window),
                                            [&](xcb_window_t child) { return isFrame(server, child, depth - 1); });
}

/// A compositor draws into a window that covers everything, but clicks go through it.
bool receivesClicks(X11Connection& server, xcb_window_t window)
{
    const auto areas =
        server.ask(xcb_shape_get_rectangles_reply, xcb_shape_get_rectangles(server.get(), window, XCB_SHAPE_SK_INPUT));
    // An empty input shape has no rectangles. Without a reply, the window counts as receiving
    // clicks.
    return !areas || xcb_shape_get_rectangles_rectangles_length(areas.get()) > 0;
}

} // namespace

bool isScreenCovered()
{
    X11Connection& server = X11Connection::shared();
    if (!server.isOpen())
        return false;
    QList<QRect> uncoveredScreens;
    // A screen of 1920×1080 at 0,0 becomes 1918×1078 at 1,1, so a window of 1919×1079 still
    // contains it.
    for (const QScreen* screen : QGuiApplication::screens())
        uncoveredScreens << pixelsOf(*screen).adjusted(1, 1, -1, -1); // the size of a scaled screen is rounded
    for (const xcb_window_t window : server.childrenOf(server.root()) | std::views::reverse) { // topmost first
        const auto attributes =
            server.ask(xcb_get_window_attributes_reply, xcb_get_window_attributes(server.get(), window));
        const auto geometry = server.ask(xcb_get_geometry_reply, xcb_get_geometry(server.get(), window));
        if (!attributes || !geometry || attributes->map_state != XCB_MAP_STATE_VIEWABLE ||
            attributes->_class == XCB_WINDOW_CLASS_INPUT_ONLY)
            continue;
        // Whatever is further down lies below this managed window, so it can't be on top of
        // everything.
        if (!attributes->override_redirect || isFrame(server, window))
            return false;
        const QRect area(geometry->x, geometry->y, geometry->width, geometry->height);
        const auto isCovered = [&](const QRect& screen) { return area.contains(screen); };
        // Two windows that each cover half a screen don't count, but different windows may cover
        // different screens.
        if (std::ranges::any_of(uncoveredScreens, isCovered) && receivesClicks(server, window))
            uncoveredScreens.removeIf(isCovered);
        if (uncoveredScreens.isEmpty())
            return true;
    }
    return false;
}
