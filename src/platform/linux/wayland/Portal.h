#pragma once

#include "base/Task.h"

#include <QDBusConnection>
#include <QDBusObjectPath>
#include <QJsonObject>
#include <QVariantMap>

/// The desktop's portals do things for a program if its user agrees. All calls use the same connection to the bus, on
/// which Quorin registers its name first. The desktop remembers permissions under that name.
class Portal : public QObject
{
    Q_OBJECT

public:
    static Portal& shared();

    Portal();

    struct Answer
    {
        bool isGranted = false;
        bool isRefused = false; ///< by the user. If both are false, the desktop has failed
        QVariantMap results;
    };
    /// Calls a method of the interface `org.freedesktop.portal.NAME` that may ask the user, and waits for the result.
    /// `options` is its last argument. Throws an Error if the desktop doesn't have this method.
    Task<Answer> ask(QString name, QString method, QVariantList arguments, QVariantMap options);
    /// Calls a method that doesn't ask the user. Throws an Error if it fails.
    Task<QVariantList> call(QString name, QString method, QVariantList arguments);

    /// Calls the slot for every signal of this kind from the interface.
    void listen(const QString& name, const QString& signal, QObject* receiver, const char* slot);

    /// Opens a session of the interface. Returns an empty path if the desktop refuses.
    Task<QDBusObjectPath> openSession(QString name);
    void close(const QDBusObjectPath& session);
    /// Closes a session that was open when the portal ended. GNOME still has that session, and would send all events to
    /// it instead of a new one.
    void closeOrphan(const QDBusObjectPath& session);

    /// Whether the desktop still has the permission that belongs to this token, which the user has granted permanently.
    /// Otherwise, the desktop would ask the user again.
    Task<bool> hasPermission(QString table, QString token);
    /// What Quorin has to remember so that the desktop doesn't ask again after a restart. Only the user can read the
    /// file, because other programs could use these tokens, too.
    QString remembered(const QString& name) const { return m_remembered.value(name).toString(); }
    void remember(const QString& name, const QString& value);

Q_SIGNALS:
    /// The portals or the desktop's side of them have ended, and with them all sessions. The next call starts them
    /// again.
    void ended();

private:
    Task<> registerQuorin();
    /// The object path that the portals use for something that belongs to this connection.
    QString path(const QString& kind, const QString& token) const;
    QString newToken();

    QDBusConnection m_bus;
    std::optional<FirstEvent> m_registration;
    int m_tokenCount = 0;
    QJsonObject m_remembered;
};
