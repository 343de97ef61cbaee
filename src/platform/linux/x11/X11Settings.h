#pragma once

#include "platform/linux/x11/X11Connection.h"

#include <QVariant>

/// The settings that the desktop's settings daemon provides for GTK programs.
class X11Settings : public QObject
{
    Q_OBJECT

public:
    explicit X11Settings(X11Connection& server);

    /// A number or a text. Invalid if there's no daemon, or if it doesn't have this setting.
    QVariant value(QByteArrayView name) const;

Q_SIGNALS:
    /// One of the settings has changed.
    void changed();

private:
    X11Connection& m_server;
    xcb_window_t m_daemon = XCB_NONE;
};
