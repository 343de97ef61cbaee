#pragma once

#include "base/OneAtATime.h"

#include <functional>
#include <optional>
#include <QDBusObjectPath>

/// Presses keys in the active window through the desktop's portal for remote control. While a session is open, GNOME
/// shows an icon in its panel, so the session is closed right after the keys. Plasma shows a notification for each new
/// session, so the first one stays open.
class PortalKeys : public QObject
{
    Q_OBJECT

public:
    static PortalKeys& shared();

    /// Whether the user has granted the permission permanently.
    bool isAllowed() const;
    /// Lets the desktop ask the user for the permission.
    Task<bool> ask();
    /// Makes the next `pressAndRelease` faster, if it follows soon.
    void prepare();
    /// Types the last of these while holding the others. The keys are evdev codes. Finishes when they're on their way.
    /// Returns false if the desktop refuses, or if another window would receive them by now. If the user is holding
    /// keys, it either waits until they've released them, or returns false.
    Task<bool> pressAndRelease(QList<quint32> keys, bool waits = true);

Q_SIGNALS:
    /// The permission was granted or revoked.
    void changed();
    /// A session was opened, or couldn't be opened.
    void opened();

private:
    PortalKeys();

    bool isOpen() const { return !m_session.path().isEmpty(); }
    /// Waits until the user doesn't hold any keys that would be combined with Quorin's.
    static Task<> keysReleased();
    /// Returns false if the user or the desktop refuses.
    Task<bool> open();
    /// Opens a session without ever making the desktop ask, because the user is busy. It continues even if nobody waits
    /// for it anymore: if a desktop is interrupted here, it forgets the permission.
    Task<> openWithoutAsking();
    /// Returns nothing if the user begins to press the next chord or switches windows before the first key that isn't a
    /// modifier. Otherwise, a program would get another shortcut.
    Task<std::optional<bool>> send(QList<quint32> keys, std::function<bool()> isDisturbed);
    void close();
    void setPermission(const QString& token);

    OneAtATime m_turns;
    QDBusObjectPath m_session;
    bool m_isOpening = false; ///< by `openWithoutAsking`
};
