/*
 * Plays the desktop's side of the portals on the session bus, along with the parts of GNOME Shell
 * and of the permission store that are asked for. Calls arrive in `handleMessage`, which first
 * replies and then, for calls with a result, sends a `Response` signal on a path made from the
 * caller's name and token. The public fields work both ways: a test sets some to choose the user's
 * and the desktop's behaviour, and reads others to see what was asked, opened or pressed. `serve`
 * has to succeed before a client can reach the portals.
 */
#pragma once

#include "base/Task.h"
#include "platform/linux/wayland/PortalShortcut.h"

#include <functional>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QDBusObjectPath>
#include <QDBusVariant>
#include <QDBusVirtualObject>

/// The portals of a desktop that asks its user once for each permission, like GNOME 48.
class DesktopPortals : public QDBusVirtualObject
{
public:
    enum class User { agrees, refuses, isAway };
    User user = User::agrees;
    int questions = 0;
    int sessions = 0; ///< how many have been opened so far, including closed ones
    // Contains object paths. A session is added when it's requested, even before the caller is
    // told, and leaves only by `Close`.
    QSet<QString> openSessions;
    std::chrono::milliseconds openingTime{0}; ///< how long it takes to open a session
    QString program;                          ///< the name that Quorin has registered
    int unnoticed = 0;                        ///< how often registering fails, because Quorin's entry is too new
    QStringList keys;                         ///< "+29" for a pressed key, "-29" for a released one
    std::function<void(quint32 key, bool isPressed)> onKey = [](quint32, bool) {};
    // Has no default, unlike `onKey`, so it must be set before a client asks for a screenshot.
    std::function<QString()> takePicture; ///< returns the path of a picture of the screen
    QString token; ///< a client that presents this token can press keys without asking the user again
    bool areShortcutsBound = false;
    QString gnomeVersion = QStringLiteral("48.4");
    double extensionState = 1; ///< 1 means that it's running, and 3 that it has an error

    /// Registers the portals on the session bus. Returns false if the bus refuses.
    bool serve()
    {
        // Qt can send and read these types over D-Bus only once they're registered.
        qDBusRegisterMetaType<PortalShortcut>();
        qDBusRegisterMetaType<QList<PortalShortcut>>();
        qDBusRegisterMetaType<QMap<QString, QStringList>>();
        // `SubPath` also brings calls to paths below the root here, which `Close` needs because
        // it's sent to a session's own path. The names are registered after the objects, so a
        // client that sees a name finds its object in place. The first failure ends the chain.
        return m_bus.registerVirtualObject(m_root, this, QDBusConnection::SubPath) &&
               m_bus.registerVirtualObject(QStringLiteral("/org/gnome/Shell"), this) &&
               m_bus.registerVirtualObject(QStringLiteral("/org/freedesktop/impl/portal/PermissionStore"), this) &&
               m_bus.registerService(QStringLiteral("org.gnome.Shell")) &&
               m_bus.registerService(QStringLiteral("org.freedesktop.impl.portal.PermissionStore")) &&
               m_bus.registerService(QStringLiteral("org.freedesktop.portal.Desktop"));
    }

    /// Sends a signal of the shortcuts portal: `Activated` or `Deactivated`.
    void tell(const QString& signal, const QString& shortcut, qulonglong milliseconds = 0)
    {
        // The signal names the latest shortcuts session, so a client must have created one before.
        emitSignal(m_root, QStringLiteral("org.freedesktop.portal.GlobalShortcuts"), signal,
                   {QVariant::fromValue(m_shortcuts), shortcut, milliseconds, QVariantMap()});
    }

private:
    QString introspect(const QString&) const override { return {}; }

    // Chooses by the method's name alone and ignores the interface, except to recognise a session
    // for shortcuts. Returning true tells Qt that the call was handled. Otherwise, Qt would answer
    // it with an error.
    bool handleMessage(const QDBusMessage& message, const QDBusConnection& bus) override
    {
        const QString method = message.member();
        const QVariantList arguments = message.arguments();
        if (method == QLatin1String("Get"))
            return bus.send(message.createReply(QVariant::fromValue(QDBusVariant(gnomeVersion))));
        if (method == QLatin1String("GetExtensionInfo"))
            return bus.send(message.createReply(QVariantMap{{QStringLiteral("state"), extensionState}}));
        if (method == QLatin1String("List"))
            return bus.send(message.createReply(QStringList{token}));
        if (method == QLatin1String("Lookup")) {
            const QMap<QString, QStringList> programs{{program, {QStringLiteral("yes")}}};
            return bus.send(message.createReply(QVariant::fromValue(programs)));
        }
        // With `unnoticed` at 2, two attempts fail and the third one sets `program`.
        if (method == QLatin1String("Register") && unnoticed > 0) {
            --unnoticed;
            return bus.send(message.createErrorReply(QDBusError::Failed, QStringLiteral("App info not found")));
        }
        // The remaining calls get the same reply at once, before any signal. It only confirms the
        // call, and the actual result follows in `Response`.
        bus.send(message.createReply(QVariant::fromValue(QDBusObjectPath(m_root))));
        if (method == QLatin1String("Register")) {
            program = arguments.first().toString();
        } else if (method == QLatin1String("CreateSession")) {
            ++sessions;
            const QString token = options(message).value(QStringLiteral("session_handle_token")).toString();
            const QString session = path("session", message.service(), token);
            openSessions << session;
            // Remote-control sessions are opened by the same method but mustn't replace the path
            // that `tell` uses.
            if (message.interface().endsWith(QLatin1String("GlobalShortcuts")))
                m_shortcuts = QDBusObjectPath(session);
            // The answer may be sent long after this method has returned, so the message and the
            // path are captured as copies.
            callAfter(openingTime, this,
                      [this, message, session] { answer(message, 0, {{QStringLiteral("session_handle"), session}}); });
        } else if (method == QLatin1String("Close")) {
            openSessions.remove(message.path());
        } else if (method == QLatin1String("SelectDevices")) {
            // The token arrives here but counts only in `Start`, so it's remembered in between.
            // It's empty if the client offers none.
            m_offeredToken = options(message).value(QStringLiteral("restore_token")).toString();
            answer(message, 0);
        } else if (method == QLatin1String("Start")) {
            // Only the token that was given out last spares the user the question.
            if (m_offeredToken.isEmpty() || m_offeredToken != token)
                ask();
            if (user != User::isAway || m_offeredToken == token)
                startKeys(message);
        } else if (method == QLatin1String("NotifyKeyboardKeycode")) {
            // The arguments are the session, the options, the key code and the state, where 1
            // means pressed. Code 29 with state 1 is recorded as "+29".
            const bool isPressed = arguments.value(3).toUInt() == 1;
            keys << (isPressed ? u'+' : u'-') + QString::number(arguments.value(2).toInt());
            onKey(arguments.value(2).toUInt(), isPressed);
        } else if (method == QLatin1String("Screenshot")) {
            const QString picture = takePicture();
            answer(message, 0, {{QStringLiteral("uri"), QStringLiteral("file://") + picture}});
        } else if (method == QLatin1String("BindShortcuts")) {
            if (!areShortcutsBound)
                ask();
            // Once the user has agreed, this stays true: later calls neither ask again nor depend
            // on `user`.
            areShortcutsBound = areShortcutsBound || user == User::agrees;
            bindShortcuts(message);
        }
        return true;
    }

    void ask() { ++questions; }

    void startKeys(const QDBusMessage& message)
    {
        // Without the check for an empty token, a client that offers none would match a desktop
        // that has given out none, and be allowed in spite of a refusal.
        const bool isAllowed = user == User::agrees || (!token.isEmpty() && m_offeredToken == token);
        // Each token works once. A start with "token 1" gives out "token 2", and a refusal leaves
        // no valid token at all.
        token = isAllowed ? QStringLiteral("token %1").arg(++m_tokenCount) : QString();
        answer(message, isAllowed ? 0 : 1, {{QStringLiteral("restore_token"), token}});
    }

    void bindShortcuts(const QDBusMessage& message)
    {
        // A refusal is answered without shortcuts. If the user is away, no answer is sent, so the
        // caller keeps waiting.
        if (!areShortcutsBound) {
            if (user == User::refuses)
                answer(message, 2);
            return;
        }
        auto bound = qdbus_cast<QList<PortalShortcut>>(message.arguments().value(1));
        // The description replaces all properties that the client sent. It ends with the first
        // character of the id, which therefore mustn't be empty: "chat" gives "Press
        // <Control><Super>c".
        for (PortalShortcut& shortcut : bound)
            shortcut.properties = {{QStringLiteral("trigger_description"),
                                    QStringLiteral("Press <Control><Super>") + shortcut.id.front()}};
        // As the code is the same as for a refusal, only the list of shortcuts tells a client that
        // they're bound.
        answer(message, 2,
               {{QStringLiteral("shortcuts"), QVariant::fromValue(bound)}}); // GNOME also sends 2 if the user agrees
    }

    // Relies on the options being the last argument, so it can't be used for calls without
    // arguments, such as `Close`.
    static QVariantMap options(const QDBusMessage& message)
    {
        return qdbus_cast<QVariantMap>(message.arguments().constLast());
    }

    QString path(const char* kind, const QString& caller, const QString& token) const
    {
        // Follows the portals' rule for paths, by which clients know where to listen before they
        // call. For the caller ":1.42" and the token "t", a request's path ends in
        // "request/1_42/t".
        return QStringLiteral("%1/%2/%3/%4").arg(m_root, QLatin1String(kind), caller.mid(1).replace(u'.', u'_'), token);
    }

    // `code` must stay unsigned, since `Response` carries an unsigned number and a map. In the
    // portals' convention, 0 is success, 1 means that the user cancelled, and 2 that it ended
    // otherwise.
    void answer(const QDBusMessage& message, uint code, const QVariantMap& results = {})
    {
        const QString token = options(message).value(QStringLiteral("handle_token")).toString();
        emitSignal(path("request", message.service(), token), QStringLiteral("org.freedesktop.portal.Request"),
                   QStringLiteral("Response"), {code, results});
    }

    void emitSignal(const QString& path, const QString& interface, const QString& name, const QVariantList& arguments)
    {
        QDBusMessage signal = QDBusMessage::createSignal(path, interface, name);
        signal.setArguments(arguments);
        m_bus.send(signal);
    }

    const QString m_root = QStringLiteral("/org/freedesktop/portal/desktop");
    // A connection of its own makes calls from the same process travel over the real bus, with a
    // sender's name that `path` can use.
    QDBusConnection m_bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, QStringLiteral("portals' side"));
    QDBusObjectPath m_shortcuts;
    QString m_offeredToken;
    // Never starts again, so a new token differs from all former ones.
    int m_tokenCount = 0;
};
