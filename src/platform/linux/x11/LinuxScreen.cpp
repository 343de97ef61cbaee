/*
 * Tests whether an X server is reachable by briefly connecting to the default display.
 */
#include "platform/Screen.h"

#include <xcb/xcb.h>

bool hasScreen()
{
    xcb_connection_t* const connection = xcb_connect(nullptr, nullptr);
    const bool isConnected = !xcb_connection_has_error(connection);
    xcb_disconnect(connection);
    return isConnected;
}
