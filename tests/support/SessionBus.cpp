/*
 * Points this process at its own message bus and runs a GNOME keyring there. The constructor must
 * come first, because it sets the address that Qt's shared connection is opened with.
 * `startKeyring` returns once the service has its name on the bus, so later calls can find it.
 * Locking, unlocking and deleting go through `callKeyring`, which blocks, and aborts the process
 * if the call fails.
 */
#include "support/SessionBus.h"

#include "support/Patience.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDeadlineTimer>
#include <QThread>

using namespace Qt::StringLiterals;

namespace {

const QString keyringService = u"org.freedesktop.secrets"_s;
const QDBusObjectPath loginKeyring(u"/org/freedesktop/secrets/collection/login"_s);

QVariant callKeyring(const QString& interface, const QString& method, const QVariantList& arguments,
                     const QString& path = u"/org/freedesktop/secrets"_s)
{
    auto call = QDBusMessage::createMethodCall(keyringService, path, interface, method);
    call.setArguments(arguments);
    const QDBusMessage reply = QDBusConnection::sessionBus().call(call);
    if (reply.type() != QDBusMessage::ReplyMessage)
        qFatal("%s: %s", qPrintable(method), qPrintable(reply.errorMessage()));
    // `OpenSession` returns an output and then the session path, so index 1 is the session. For a
    // shorter reply, `value` gives an invalid QVariant.
    return reply.arguments().value(1);
}

} // namespace

SessionBus::SessionBus()
{
    // Set before the first use of `sessionBus`, since Qt opens that connection once and keeps it.
    qputenv("DBUS_SESSION_BUS_ADDRESS", m_bus.address().toUtf8());
    if (!QDBusConnection::sessionBus().isConnected())
        qFatal("Something in this process has looked for a session bus before there was one");
}

void SessionBus::startKeyring(const QByteArray& password)
{
    QStringList arguments{u"--foreground"_s, u"--components=secrets"_s, u"--control-directory="_s + m_folder.path()};
    if (!password.isEmpty())
        arguments << u"--unlock"_s;
    m_keyring.launch(u"gnome-keyring-daemon"_s, arguments);
    m_keyring.write(password);
    // The daemon reads the password up to the end of its input, so the channel has to be closed.
    m_keyring.closeWriteChannel();

    const QDeadlineTimer limit(patience);
    while (!QDBusConnection::sessionBus().interface()->isServiceRegistered(keyringService)) {
        if (limit.hasExpired())
            qFatal("gnome-keyring-daemon does not come up");
        // No event loop runs here, so this wait is what passes the buffered password on to the
        // daemon.
        m_keyring.waitForBytesWritten(10);
        QThread::msleep(5);
    }
}

void SessionBus::stopKeyring()
{
    m_keyring.end();
}

void SessionBus::lockKeyring()
{
    callKeyring(u"org.freedesktop.Secret.Service"_s, u"Lock"_s, {QVariant::fromValue(QList{loginKeyring})});
}

void SessionBus::unlockKeyring(const QByteArray& password)
{
    const QVariant session = callKeyring(u"org.freedesktop.Secret.Service"_s, u"OpenSession"_s,
                                         {u"plain"_s, QVariant::fromValue(QDBusVariant(QString()))});
    QDBusArgument secret;
    secret.beginStructure();
    // The order is fixed by the Secret Service: session, parameters, value, content type. The
    // parameters are empty because a `plain` session doesn't encrypt.
    secret << session.value<QDBusObjectPath>() << QByteArray() << password << u"text/plain"_s;
    secret.endStructure();
    callKeyring(u"org.gnome.keyring.InternalUnsupportedGuiltRiddenInterface"_s, u"UnlockWithMasterPassword"_s,
                {QVariant::fromValue(loginKeyring), QVariant::fromValue(secret)});
}

void SessionBus::deleteKeyring()
{
    callKeyring(u"org.freedesktop.Secret.Collection"_s, u"Delete"_s, {}, loginKeyring.path());
}

void SessionBus::hangKeyring()
{
    m_keyring.hang();
}

void SessionBus::wakeKeyring()
{
    m_keyring.wake();
}
