#pragma once

#include <xcb/xcb.h>

/// Acts as the tray of an X session, to find out when an icon becomes visible.
class TrayPlace
{
public:
    TrayPlace();
    ~TrayPlace() { xcb_disconnect(m_connection); }

    /// Blocks until a program has asked for a place in the tray and the window of its icon is on the screen.
    xcb_window_t awaitIcon();
    /// Blocks until the program has drawn something into that window.
    void awaitPicture(xcb_window_t icon);

private:
    xcb_atom_t atom(const char* name);

    xcb_connection_t* m_connection;
    xcb_window_t m_trayWindow;
    xcb_atom_t m_requestAtom;
};
