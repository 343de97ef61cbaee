#pragma once

#include <QObject>

/// Handles what the desktop's session manager asks of Quorin.
class DesktopSession : public QObject
{
    Q_OBJECT

public:
    DesktopSession();

    bool eventFilter(QObject* receiver, QEvent* event) override;

Q_SIGNALS:
    /// Sent before a logout, which another program may still cancel, and when the user saves the session.
    void savingRequested();
    /// The desktop asks Quorin to quit. The event loop keeps running until the listener quits it.
    void ended();
};
