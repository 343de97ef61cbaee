#include "platform/linux/BusCall.h"

#include "base/Error.h"

#include <QDBusPendingCall>

using namespace Qt::StringLiterals;

QDBusMessage replyTo(const QDBusMessage& call, int timeout)
{
    QDBusPendingCall answer = QDBusConnection::sessionBus().asyncCall(call, timeout);
    answer.waitForFinished();
    return answer.reply();
}

QVariant askBus(const QString& method, const QVariantList& arguments)
{
    QDBusMessage call = QDBusMessage::createMethodCall(u"org.freedesktop.DBus"_s, u"/org/freedesktop/DBus"_s,
                                                       u"org.freedesktop.DBus"_s, method);
    call.setArguments(arguments);
    const QDBusMessage reply = replyTo(call);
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
