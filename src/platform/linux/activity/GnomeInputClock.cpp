#include "platform/linux/activity/GnomeInputClock.h"

#include "base/Error.h"
#include "platform/linux/BusCall.h"

using namespace Qt::StringLiterals;

namespace {
const QString service = u"org.gnome.Mutter.IdleMonitor"_s;
const QString path = u"/org/gnome/Mutter/IdleMonitor/Core"_s;
} // namespace

GnomeInputClock::GnomeInputClock()
{
    QDBusConnection::sessionBus().connect(service, path, service, u"WatchFired"_s, this, SLOT(watchFired()));
}

std::optional<InputClock::TimePoint> GnomeInputClock::lastActivity()
{
    const TimePoint requestTime = std::chrono::steady_clock::now();
    constexpr int timeout = 100; // milliseconds, because the caller's windows can't respond in the meantime
    const QDBusMessage idle =
        replyTo(QDBusMessage::createMethodCall(service, path, service, u"GetIdletime"_s), {}, timeout);
    if (idle.type() != QDBusMessage::ReplyMessage)
        return std::nullopt; // the shell doesn't answer
    return requestTime - std::chrono::milliseconds(idle.arguments().value(0).toLongLong());
}

void GnomeInputClock::watch()
{
    if (!std::exchange(m_isWatching, true))
        start(addWatch(), "watching for the user's next key");
}

Task<> GnomeInputClock::addWatch()
{
    try {
        co_await callOnBus(QDBusConnection::sessionBus(),
                           QDBusMessage::createMethodCall(service, path, service, u"AddUserActiveWatch"_s), {});
    } catch (const Error&) { // another desktop
        m_isWatching = false;
    }
}

void GnomeInputClock::watchFired()
{
    // There's never more than one watch. Its ID may arrive after this signal.
    m_isWatching = false;
    Q_EMIT activityDetected();
}
