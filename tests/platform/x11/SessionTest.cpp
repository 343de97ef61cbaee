#include "platform/linux/Session.h"
#include "platform/linux/x11/X11Keyboard.h"

#include <gtest/gtest.h>

// On such a desktop, the X server doesn't report keys, and those that it's told to press don't reach any program.
TEST(SessionTest, DisablesTheX11KeyboardOnWayland)
{
    qputenv("WAYLAND_DISPLAY", "wayland-0");
    qputenv("XDG_CURRENT_DESKTOP", "ubuntu:GNOME");
    EXPECT_EQ(session(), Session::gnome);
    EXPECT_FALSE(X11Keyboard().isAvailable());
}

// While a Wayland window is active, the desktop names one of its own windows.
TEST(SessionTest, IgnoresAnInvisibleActiveWindow)
{
    qputenv("WAYLAND_DISPLAY", "wayland-0");
    X11Connection server;
    const quint32 hidden = server.number(server.root(), "_NET_SUPPORTING_WM_CHECK").value();
    xcb_change_property(server.get(), XCB_PROP_MODE_REPLACE, server.root(), server.atom("_NET_ACTIVE_WINDOW"),
                        XCB_ATOM_WINDOW, 32, 1, &hidden);
    EXPECT_EQ(server.activeWindow(), XCB_NONE);
}
