#include "platform/linux/LinuxSessionLock.h"

#include "base/Error.h"
#include "platform/linux/BusCall.h"
#include "platform/linux/x11/X11Cover.h"
#include "platform/linux/x11/X11Keyboard.h"

#include <QDBusVariant>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
const QString service = u"org.freedesktop.login1"_s;
const QString session = u"org.freedesktop.login1.Session"_s;
const QString properties = u"org.freedesktop.DBus.Properties"_s;
const QString hint = u"LockedHint"_s;
} // namespace

std::unique_ptr<SessionLock> SessionLock::forThisDesktop()
{
    return std::make_unique<LinuxSessionLock>();
}

LinuxSessionLock::LinuxSessionLock()
{
    // From any path: the session answers at "auto", and tells of changes under its own name.
    QDBusConnection::systemBus().connect(service, {}, properties, u"PropertiesChanged"_s, this,
                                         SLOT(sessionChanged(QString, QVariantMap, QStringList)));
    start(readHint(), "asking whether the session is locked");
}

bool LinuxSessionLock::isLocked()
{
    // Slide shows and some remote desktops cover it, too, but leave the keyboard to others.
    return m_hint || (isScreenCovered() && X11Keyboard::shared().isGrabbed());
}

void LinuxSessionLock::sessionChanged(const QString& interface, const QVariantMap& changed, const QStringList& unread)
{
    // It may be another user's session.
    if (interface == session && (changed.contains(hint) || unread.contains(hint)))
        start(readHint(), "asking whether the session is locked");
}

Task<> LinuxSessionLock::readHint()
{
    const QPointer<LinuxSessionLock> self(this);
    try {
        const QVariant answer = co_await callOnBus(
            QDBusConnection::systemBus(),
            QDBusMessage::createMethodCall(service, u"/org/freedesktop/login1/session/auto"_s, properties, u"Get"_s),
            {session, hint});
        if (self)
            m_hint = answer.value<QDBusVariant>().variant().toBool();
    } catch (const Error&) { // a system without logind, or a program outside of any session
    }
}
