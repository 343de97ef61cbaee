/*
 * Stands in for the desktop's notification service on the session bus. After serve(), calls from
 * clients arrive in the slots, which store their arguments in public fields for a test to read.
 * Signals that a test emits on this object go out over the bus.
 */
#pragma once

#include <QDBusConnection>
#include <QDBusContext>
#include <QDBusError>

/// A notification server that remembers the last notification.
class NotificationServer : public QObject, protected QDBusContext
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.freedesktop.Notifications")

public:
    QStringList capabilities;
    QString title;
    QString body;
    QStringList actions;
    QVariantMap hints;
    int count = 0;
    bool refuses = false;

    /// Registers the server on the session bus. Returns false if the bus refuses.
    bool serve()
    {
        // A connection of its own, so that a client in the same process still talks to the server
        // through the bus.
        auto bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, QStringLiteral("server"));
        return bus.registerObject(QStringLiteral("/org/freedesktop/Notifications"), this,
                                  QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllSignals) &&
               bus.registerService(QStringLiteral("org.freedesktop.Notifications"));
    }

public Q_SLOTS:
    QStringList GetCapabilities() { return capabilities; }

    uint Notify(const QString&, uint, const QString&, const QString& newTitle, const QString& newBody,
                const QStringList& newActions, const QVariantMap& newHints, int)
    {
        // The error replaces the normal reply, so the client doesn't get the 7 below. The refused
        // notification is still counted and stored.
        if (refuses)
            sendErrorReply(QDBusError::LimitsExceeded, QStringLiteral("Too many"));
        ++count;
        title = newTitle;
        body = newBody;
        actions = newActions;
        hints = newHints;
        // Every notification gets this ID, so a signal about one must carry 7 too.
        return 7;
    }

Q_SIGNALS:
    void ActionInvoked(uint id, const QString& action);
    void NotificationClosed(uint id, uint reason);
};
