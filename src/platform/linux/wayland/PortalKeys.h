#pragma once

#include "base/OneAtATime.h"

#include <QDBusObjectPath>

/// Presses keys in the program in front by way of the desktop's portal for remote control. Its session is open only
/// while that happens, or the panel would show a sign of it.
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
    /// false when the desktop refuses.
    Task<bool> strike(QList<quint32> keys);

Q_SIGNALS:
    /// Whether it is allowed.
    void changed();

private:
    /// An empty path when the user or the desktop refuses, or the stop comes.
    Task<QDBusObjectPath> open(std::stop_token stop = {});
    Task<QDBusObjectPath> openUnasked();
    Task<> openAhead();

    OneAtATime m_turns;
    QDBusObjectPath m_ready; ///< a session that waits for its keys
};
