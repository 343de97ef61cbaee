/*
 * Sends D-Bus calls in two ways: by blocking the thread, or by suspending a coroutine until the
 * answer arrives. The blocking functions hand a failure back to their caller, as an error message
 * or an invalid value, while the coroutines throw it as an Error. The coroutines build on each
 * other: a property is read with `callOnBus`, which takes the first value from `callForResults`.
 */
#include "platform/linux/BusCall.h"

#include "base/Error.h"

#include <QDBusPendingCall>
#include <QDBusVariant>

using namespace Qt::StringLiterals;

QDBusMessage replyTo(QDBusMessage method, const QVariantList& arguments, int timeout)
{
    method.setArguments(arguments);
    QDBusPendingCall answer = QDBusConnection::sessionBus().asyncCall(method, timeout);
    answer.waitForFinished();
    return answer.reply();
}

QVariant askBus(const QString& method, const QVariantList& arguments)
{
    const QString bus = u"org.freedesktop.DBus"_s;
    const QDBusMessage reply =
        replyTo(QDBusMessage::createMethodCall(bus, u"/org/freedesktop/DBus"_s, bus, method), arguments);
    // `value(0)` also gives an invalid value if the reply has no arguments, so callers can't tell
    // that from a refusal.
    return reply.type() == QDBusMessage::ReplyMessage ? reply.arguments().value(0) : QVariant();
}

Task<QVariant> callOnBus(QDBusConnection bus, QDBusMessage method, QVariantList arguments)
{
    co_return (co_await callForResults(bus, method, arguments)).value(0);
}

Task<QVariantList> callForResults(QDBusConnection bus, QDBusMessage method, QVariantList arguments)
{
    method.setArguments(arguments);
    QDBusPendingCallWatcher answer(bus.asyncCall(method));
    if (!answer.isFinished()) // if there's no bus, the call has already failed, and sends no signal
        co_await happened(&answer, &QDBusPendingCallWatcher::finished, 30s); // D-Bus itself gives up after 25 s
    if (answer.isError())
        throw Error(answer.error().message());
    co_return answer.reply().arguments();
}

Task<QVariant> propertyOnBus(QDBusConnection bus, QString service, QString path, QString interface, QString name)
{
    const QDBusMessage get =
        QDBusMessage::createMethodCall(service, path, u"org.freedesktop.DBus.Properties"_s, u"Get"_s);
    // `Get` wraps the property in a D-Bus variant, which is unpacked here so that callers can
    // compare the plain value.
    co_return (co_await callOnBus(bus, get, {interface, name})).value<QDBusVariant>().variant();
}
