#pragma once

#include "base/Task.h"

#include <QDBusConnection>
#include <QDBusObjectPath>
#include <QJsonObject>
#include <QVariantMap>

/// The desktop's portals: what it does for a program once its user agrees. All calls go over one line to the bus, on
/// which Quorin says its name first: the desktop remembers under that name what was allowed.
class Portal : public QObject
{
    Q_OBJECT

public:
    static Portal& shared();

    Portal();

    struct Answer
    {
        bool isGranted = false;
        bool isRefused = false; ///< by the user, and not because the desktop has failed
        QVariantMap results;
    };
    /// Calls a method of the interface `org.freedesktop.portal.NAME` that may ask the user, and waits for what comes of
    /// it. `options` are its last argument. Throws an Error when the desktop knows no such method.
    Task<Answer> ask(QString name, QString method, QVariantList arguments, QVariantMap options);
    /// Calls one that asks nobody. Throws an Error when it fails.
    Task<QVariantList> call(QString name, QString method, QVariantList arguments);

    /// Has a slot called with each signal of the interface.
    void listen(const QString& name, const QString& signal, QObject* receiver, const char* slot);

    /// Opens a session of the interface; an empty path when the desktop refuses.
    Task<QDBusObjectPath> openSession(QString name);
    void close(const QDBusObjectPath& session);
    /// One that was open when the portal ended: GNOME's side of it lives on, and would tell that session alone.
    void closeOrphan(const QDBusObjectPath& session);

    /// Whether the desktop still has what its user once allowed for good, by the token that it gave for that. It would
    /// ask them once more otherwise.
    Task<bool> isKept(QString table, QString token);
    /// What a later start needs to be spared a question. It may open more than Quorin: only the user can read it.
    QString remembered(const QString& name) const { return m_memory.value(name).toString(); }
    void remember(const QString& name, const QString& value);

Q_SIGNALS:
    /// They have ended, or the desktop's own side of them, and with it all sessions. The next call starts them again.
    void ended();

private:
    Task<> introduce();
    /// As the portals name what belongs to this line.
    QString path(const QString& kind, const QString& token) const;
    QString newToken();

    QDBusConnection m_bus;
    std::optional<FirstEvent> m_introduced;
    int m_tokens = 0;
    QJsonObject m_memory;
};
