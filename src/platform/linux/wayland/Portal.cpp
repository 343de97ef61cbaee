/*
 * Calls the desktop's portals on a bus connection of its own and remembers granted permissions in
 * a file. `call` waits for `registerQuorin` before it sends anything; `ask` builds on it and also
 * waits for the user's answer, which arrives separately as a signal; `openSession` in turn builds
 * on `ask`. When the portal service leaves the bus, the registration is forgotten, so that the
 * next call registers again.
 */
#include "platform/linux/wayland/Portal.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "platform/linux/BusCall.h"
#include "platform/linux/DesktopEntry.h"
#include "platform/linux/wayland/PortalRequest.h"

#include <QDBusArgument>
#include <QDBusServiceWatcher>
#include <QGuiApplication>

using namespace Qt::StringLiterals;

namespace {
const QString service = u"org.freedesktop.portal.Desktop"_s;
/// The desktops' own side of the portals. If it ends, so do all sessions.
const QString gnomeBackend = u"org.freedesktop.impl.portal.desktop.gnome"_s;
const QString plasmaBackend = u"org.freedesktop.impl.portal.desktop.kde"_s;
const QString root = u"/org/freedesktop/portal/desktop"_s;

QString interface(const QString& name)
{
    return u"org.freedesktop.portal."_s + name;
}

QString memoryFile()
{
    return AppPaths::supportDirectory() + u"/portals.json"_s;
}

QDBusMessage method(const QString& interface, const QString& name, const QString& path = root)
{
    return QDBusMessage::createMethodCall(service, path, interface, name);
}
} // namespace

Portal& Portal::shared()
{
    static auto* const instance = new Portal;
    return *instance;
}

// A program has to register its name in the first call on its connection. Qt has already used its own connection to
// call the portals, so this class needs another one.
Portal::Portal() : m_bus(QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"portals"_s))
{
    auto* const watcher = new QDBusServiceWatcher(service, m_bus, QDBusServiceWatcher::WatchForUnregistration, this);
    watcher->addWatchedService(gnomeBackend);
    watcher->addWatchedService(plasmaBackend);
    connect(watcher, &QDBusServiceWatcher::serviceUnregistered, this, [this](const QString& name) {
        // Quorin is registered with the portal service itself, so the end of a backend leaves the
        // registration valid. The sessions are lost in either case.
        if (name == service)
            m_registration.reset();
        Q_EMIT ended();
    });
    try {
        if (const std::optional<QByteArray> text = readFileIfPresent(memoryFile()))
            m_remembered = Json::parseObject(*text);
    } catch (const Error& error) { // the desktop will ask again
        logLine(u"Can't read which permissions the desktop has granted: "_s + error.message());
    }
}

void Portal::remember(const QString& name, const QString& value)
{
    if (remembered(name) == value)
        return;
    // The value is set before the file is written, so it holds for this run even if saving fails.
    m_remembered.insert(name, value);
    try {
        writeFile(memoryFile(), Json::pretty(m_remembered), ownerOnly);
    } catch (const Error& error) {
        logLine(u"Can't save which permissions the desktop has granted: "_s + error.message());
    }
}

Task<> Portal::registerQuorin()
{
    if (m_registration) {
        co_await m_registration->future();
        co_return;
    }
    // This copy outlives `m_registration`, which the watcher may reset during the waits below.
    // Callers that arrive meanwhile find the event above and wait for it instead of registering a
    // second time.
    const FirstEvent end = m_registration.emplace();
    // The portals may notice a new entry only after a few seconds. Don't call them before that, because they refuse to
    // register a program that has already called them.
    int attemptsLeft = 1;
    QString problem;
    // With an existing entry, there is one attempt. A newly created one allows 60 attempts with 59
    // pauses of 100 ms, so about 6 seconds plus the calls themselves.
    do {
        problem.clear();
        try {
            if (DesktopEntry::createIfMissing(DesktopEntry::preferredProgram()))
                attemptsLeft = 60;
            co_await callOnBus(m_bus, method(u"org.freedesktop.host.portal.Registry"_s, u"Register"_s),
                               {QGuiApplication::desktopFileName(), QVariantMap()});
        } catch (const Error& error) {
            problem = error.message();
        }
    } while (!problem.isEmpty() && --attemptsLeft > 0 && co_await sleepFor(100ms));
    if (!problem.isEmpty())
        logLine(u"The desktop's portals don't know Quorin: "_s + problem);
    // This also happens after a failure. Otherwise, everybody who waits for the registration would
    // hang.
    end(true);
}

Task<Portal::Answer> Portal::ask(QString name, QString method, QVariantList arguments, QVariantMap options)
{
    const QString token = newToken();
    // Must exist before the call, because the answer may arrive before the call returns. That's
    // possible because the request's path follows from the token.
    const PortalRequest response(m_bus, path(u"request"_s, token));
    connect(this, &Portal::ended, &response, &PortalRequest::answered);
    options.insert(u"handle_token"_s, token);
    co_await call(name, method, arguments + QVariantList{options});
    // If the answer has already come during the call, no further signal would end this wait.
    if (!response.answer())
        co_await happened(&response, &PortalRequest::answered, forever);
    co_return response.answer().value_or(Answer());
}

Task<QVariantList> Portal::call(QString name, QString method, QVariantList arguments)
{
    co_await registerQuorin();
    co_return co_await callForResults(m_bus, ::method(interface(name), method), arguments);
}

void Portal::listen(const QString& name, const QString& signal, QObject* receiver, const char* slot)
{
    m_bus.connect(service, root, interface(name), signal, receiver, slot);
}

Task<QDBusObjectPath> Portal::openSession(QString name)
{
    // `ask` takes another token for its request. On a connection named ":1.42", the first session
    // gets the path /org/freedesktop/portal/desktop/session/1_42/quorin1, and its request ends in
    // request/1_42/quorin2.
    const QString token = newToken();
    const Answer answer = co_await ask(name, u"CreateSession"_s, {}, {{u"session_handle_token"_s, token}});
    co_return answer.isGranted ? QDBusObjectPath(path(u"session"_s, token)) : QDBusObjectPath();
}

void Portal::close(const QDBusObjectPath& session)
{
    m_bus.send(method(interface(u"Session"_s), u"Close"_s, session.path()));
}

void Portal::closeOrphan(const QDBusObjectPath& session)
{
    QDBusMessage close = QDBusMessage::createMethodCall(gnomeBackend, session.path(),
                                                        u"org.freedesktop.impl.portal.Session"_s, u"Close"_s);
    // A backend that isn't running has no session to close, so this message shouldn't start it.
    close.setAutoStartService(false);
    m_bus.send(close);
}

Task<bool> Portal::hasPermission(QString table, QString token)
{
    const QString store = u"org.freedesktop.impl.portal.PermissionStore"_s;
    const auto read = [&store](const QString& method) {
        return QDBusMessage::createMethodCall(store, u"/org/freedesktop/impl/portal/PermissionStore"_s, store, method);
    };
    try {
        // Asking for the list first tells a token that doesn't exist from a failed call: the
        // former means no permission, while an error counts as permission.
        const QVariant tokens = co_await callOnBus(m_bus, read(u"List"_s), {table});
        if (!tokens.toStringList().contains(token))
            co_return false;
        const QVariant programs = co_await callOnBus(m_bus, read(u"Lookup"_s), {table, token});
        // A token that is stored without any program doesn't count as a permission.
        co_return !qdbus_cast<QMap<QString, QStringList>>(programs).isEmpty();
    } catch (const Error& error) { // the desktop may just be busy
        logLine(u"The desktop doesn't report its permissions: "_s + error.message());
        co_return true;
    }
}

QString Portal::path(const QString& kind, const QString& token) const
{
    const QString connectionName = m_bus.baseService().sliced(1).replace(u'.', u'_'); // the name looks like ":1.42"
    return u"%1/%2/%3/%4"_s.arg(root, kind, connectionName, token);
}

QString Portal::newToken()
{
    return u"quorin%1"_s.arg(++m_tokenCount);
}
