#include "platform/linux/LinuxNotifier.h"

#include "base/Error.h"

#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusMessage>
#include <QDBusPendingCall>

using namespace Qt::StringLiterals;

namespace {

const QString name = u"org.freedesktop.Notifications"_s;
const QString path = u"/org/freedesktop/Notifications"_s;

Task<QVariant> call(QString method, QVariantList arguments)
{
    QDBusMessage message = QDBusMessage::createMethodCall(name, path, name, method);
    message.setArguments(arguments);
    QDBusPendingCallWatcher answer(QDBusConnection::sessionBus().asyncCall(message));
    co_await happened(&answer, &QDBusPendingCallWatcher::finished, 30s); // D-Bus itself gives up after 25 s
    if (answer.isError())
        throw Error(answer.error().message());
    co_return answer.reply().arguments().value(0);
}

} // namespace

std::unique_ptr<Notifier> Notifier::forThisDesktop()
{
    return std::make_unique<LinuxNotifier>();
}

LinuxNotifier::LinuxNotifier()
{
    QDBusConnection bus = QDBusConnection::sessionBus();
    bus.connect(name, path, name, u"ActionInvoked"_s, this, SLOT(actionInvoked(uint)));
    bus.connect(name, path, name, u"NotificationClosed"_s, this, SLOT(notificationClosed(uint)));
}

bool LinuxNotifier::isAvailable() const
{
    QDBusConnectionInterface* bus = QDBusConnection::sessionBus().interface();
    return bus && (bus->isServiceRegistered(name) || bus->activatableServiceNames().value().contains(name));
}

Task<> LinuxNotifier::show(QString title, QString body, std::function<void()> clicked)
{
    if (!isAvailable())
        co_return;
    const QVariant capabilities = co_await call(u"GetCapabilities"_s, {});
    if (capabilities.toStringList().contains("body-markup"_L1))
        body = body.toHtmlEscaped();
    const QStringList actions = clicked ? QStringList{u"default"_s, {}} : QStringList{};
    const QVariant id =
        co_await call(u"Notify"_s, {u"Quorin"_s, 0U, QString(), title, body, actions, QVariantMap(), -1});
    if (clicked)
        m_clicked.insert(id.toUInt(), std::move(clicked));
}

void LinuxNotifier::actionInvoked(uint id)
{
    // Signals reach every program, with the ids of all their notifications.
    if (const auto clicked = m_clicked.take(id))
        clicked();
}

void LinuxNotifier::notificationClosed(uint id)
{
    m_clicked.remove(id);
}
