#pragma once

#include "platform/linux/x11/X11Connection.h"

/// What the desktop's settings daemon tells GTK's programs.
class X11Settings : public QObject
{
    Q_OBJECT

public:
    explicit X11Settings(X11Connection& server);

    /// The name of the theme; empty where no daemon tells.
    QString theme();

Q_SIGNALS:
    /// One of the settings.
    void changed();

private:
    X11Connection& m_server;
    xcb_window_t m_daemon = XCB_NONE;
};
