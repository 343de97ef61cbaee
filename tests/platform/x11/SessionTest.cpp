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
