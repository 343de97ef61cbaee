#pragma once

#include <QObject>

/// What the desktop's session manager asks of Quorin.
class DesktopSession : public QObject
{
    Q_OBJECT

public:
    DesktopSession();

    bool eventFilter(QObject* receiver, QEvent* event) override;

Q_SIGNALS:
    /// Before a logout, which another program may still cancel, and when the user saves the session.
    void savingWanted();
    /// The event loop goes on: it is for the listener to leave it.
    void ended();
};
