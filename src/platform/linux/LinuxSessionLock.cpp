#include "platform/linux/LinuxSessionLock.h"

#include "base/Error.h"
#include "platform/linux/BusCall.h"
#include "platform/linux/x11/X11Cover.h"
#include "platform/linux/x11/X11Keyboard.h"

#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
const QString service = u"org.freedesktop.login1"_s;
const QString session = u"org.freedesktop.login1.Session"_s;
const QString hint = u"LockedHint"_s;
} // namespace

std::unique_ptr<SessionLock> SessionLock::forThisDesktop()
{
    return std::make_unique<LinuxSessionLock>();
}

LinuxSessionLock::LinuxSessionLock()
{
    // Accept signals from any path: the session is available at "auto", but reports changes under its own name.
    QDBusConnection::systemBus().connect(service, {}, u"org.freedesktop.DBus.Properties"_s, u"PropertiesChanged"_s,
                                         this, SLOT(sessionChanged(QString, QVariantMap, QStringList)));
    start(readHint(), "asking whether the session is locked");
}

bool LinuxSessionLock::isLocked()
{
    // Slide shows and some remote desktops also cover the screen, but don't grab the keyboard.
    return m_isLockedHint || (isScreenCovered() && X11Keyboard::shared().isGrabbed());
}

void LinuxSessionLock::sessionChanged(const QString& interface, const QVariantMap& changed, const QStringList& unread)
{
    // The signal may be about another user's session.
    if (interface == session && (changed.contains(hint) || unread.contains(hint)))
        start(readHint(), "asking whether the session is locked");
}

Task<> LinuxSessionLock::readHint()
{
    const QPointer<LinuxSessionLock> self(this);
    try {
        const QVariant isLocked = co_await propertyOnBus(QDBusConnection::systemBus(), service,
                                                         u"/org/freedesktop/login1/session/auto"_s, session, hint);
        if (self)
            m_isLockedHint = isLocked.toBool();
    } catch (const Error&) { // there's no logind, or the program isn't part of a session
    }
}
