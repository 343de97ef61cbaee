#include "platform/linux/Session.h"
#include "platform/linux/x11/X11Keyboard.h"

#include <gtest/gtest.h>

// There the X server shows no keys, and those that it is told to press reach nobody.
TEST(SessionTest, GnomeOnWaylandHasNoKeysForX11Programs)
{
    qputenv("WAYLAND_DISPLAY", "wayland-0");
    qputenv("XDG_CURRENT_DESKTOP", "ubuntu:GNOME");
    EXPECT_EQ(session(), Session::gnome);
    EXPECT_FALSE(X11Keyboard().isAvailable());
}
