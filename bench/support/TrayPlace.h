#pragma once

#include <xcb/xcb.h>

/// Plays the tray of an X session, to know the moment at which an icon can be seen in it.
class TrayPlace
{
public:
    TrayPlace();
    ~TrayPlace() { xcb_disconnect(m_connection); }

    /// Blocks until a program has asked for a place and the window of its icon is on the screen.
    xcb_window_t awaitIcon();
    /// Blocks until the program has drawn something into that window.
    void awaitPicture(xcb_window_t icon);

private:
    xcb_atom_t atom(const char* name);

    xcb_connection_t* m_connection;
    xcb_window_t m_window;
    xcb_atom_t m_request;
};
