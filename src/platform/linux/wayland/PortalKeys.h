#pragma once

#include "base/OneAtATime.h"

#include <QDBusObjectPath>

/// Presses keys in the active window by way of the desktop's portal for remote control. GNOME shows a sign in its panel
/// while a session is open, so there it's closed right after the keys. Plasma announces each new session, so there the
/// first one stays open.
class PortalKeys : public QObject
{
    Q_OBJECT

public:
    static PortalKeys& shared();

    /// Whether the user has allowed it, for good.
    bool isAllowed() const;
    /// Has the desktop ask them.
    Task<bool> ask();
    /// Makes the next `strike` quicker, if that comes at once.
    void prepare();
    /// Strikes the last of these keys while the others are held. By their evdev codes. Ends when they are on their way;
    /// false when the desktop refuses, or another window would get them by now.
    Task<bool> strike(QList<quint32> keys);

Q_SIGNALS:
    /// Whether it is allowed.
    void changed();
    /// There is a session, or there won't be one.
    void opened();

private:
    PortalKeys();

    bool isOpen() const { return !m_session.path().isEmpty(); }
    /// False when the user or the desktop refuses.
    Task<bool> open();
    /// For a user who is at work, and has to be spared the desktop's question. It goes on when nobody waits for it any
    /// more: a desktop that is interrupted here forgets the permission.
    Task<> openUnasked();
    void close();
    void setPermission(const QString& token);

    OneAtATime m_turns;
    QDBusObjectPath m_session;
    bool m_isOpening = false; ///< unasked
};
