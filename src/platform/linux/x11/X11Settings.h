#pragma once

#include "platform/linux/x11/X11Connection.h"

/// The settings that the desktop's settings daemon provides for GTK programs.
class X11Settings : public QObject
{
    Q_OBJECT

public:
    explicit X11Settings(X11Connection& server);

    /// The name of the theme. Empty if there's no daemon.
    QString theme();

Q_SIGNALS:
    /// One of the settings has changed.
    void changed();

private:
    X11Connection& m_server;
    xcb_window_t m_daemon = XCB_NONE;
};
