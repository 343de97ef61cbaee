#include "platform/linux/wayland/GnomeInputClock.h"

#include "base/Error.h"
#include "platform/linux/BusCall.h"

using namespace Qt::StringLiterals;

namespace {
const QString service = u"org.gnome.Mutter.IdleMonitor"_s;
const QString path = u"/org/gnome/Mutter/IdleMonitor/Core"_s;

/// Invalid when the shell doesn't answer.
QVariant ask(const QDBusMessage& question)
{
    constexpr int patience = 100; // milliseconds: whoever asks has a window to keep alive
    const QDBusMessage answer = QDBusConnection::sessionBus().call(question, QDBus::Block, patience);
    return answer.type() == QDBusMessage::ReplyMessage ? answer.arguments().value(0) : QVariant();
}
} // namespace

GnomeInputClock::GnomeInputClock()
{
    QDBusConnection::sessionBus().connect(service, path, service, u"WatchFired"_s, this, SLOT(fire()));
}

std::optional<InputClock::TimePoint> GnomeInputClock::last()
{
    const TimePoint asked = std::chrono::steady_clock::now();
    const QVariant idle = ask(QDBusMessage::createMethodCall(service, path, service, u"GetIdletime"_s));
    return idle.isValid() ? std::optional(asked - std::chrono::milliseconds(idle.toLongLong())) : std::nullopt;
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

void GnomeInputClock::fire()
{
    // There is never more than one watch. Its number may come later than this.
    m_isWatching = false;
    Q_EMIT moved();
}
