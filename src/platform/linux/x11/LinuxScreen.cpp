#include "platform/Screen.h"

#include <QByteArray>
#include <xcb/xcb.h>

bool hasScreen()
{
    // Whoever chooses another platform plug-in needs no X server.
    if (const QByteArray chosen = qgetenv("QT_QPA_PLATFORM"); !chosen.isEmpty() && chosen != "xcb")
        return true;
    xcb_connection_t* const connection = xcb_connect(nullptr, nullptr);
    const bool isReached = !xcb_connection_has_error(connection);
    xcb_disconnect(connection);
    return isReached;
}
