#include "base/Error.h"
#include "platform/linux/LinuxNotifier.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusContext>

using namespace Qt::StringLiterals;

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
    bool refuses = false;

public Q_SLOTS:
    QStringList GetCapabilities() { return capabilities; }

    uint Notify(const QString&, uint, const QString&, const QString& newTitle, const QString& newBody,
                const QStringList& newActions, const QVariantMap&, int)
    {
        if (refuses)
            sendErrorReply(u"org.freedesktop.Notifications.Error.ExcessNotificationGeneration"_s, u"Too many"_s);
        title = newTitle;
        body = newBody;
        actions = newActions;
        return 7;
    }

Q_SIGNALS:
    void ActionInvoked(uint id, const QString& action);
    void NotificationClosed(uint id, uint reason);
};

TEST(NotifierTest, ShowsPlainTextAndTellsClicks)
{
    const SessionBus session;
    LinuxNotifier notifier;
    EXPECT_FALSE(notifier.isAvailable());
    await(notifier.show(u"Nobody"_s, u"listens"_s, {}));

    NotificationServer server;
    auto bus = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"server"_s);
    ASSERT_TRUE(bus.registerObject(u"/org/freedesktop/Notifications"_s, &server,
                                   QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllSignals));
    ASSERT_TRUE(bus.registerService(u"org.freedesktop.Notifications"_s));
    EXPECT_TRUE(notifier.isAvailable());

    const QString body = u"a < b & c.png"_s;
    await(notifier.show(u"Screenshot Renamed"_s, body, {}));
    EXPECT_EQ(server.title, u"Screenshot Renamed"_s);
    EXPECT_EQ(server.body, body);
    EXPECT_TRUE(server.actions.isEmpty());

    server.capabilities = {u"actions"_s, u"body-markup"_s};
    int clicks = 0;
    await(notifier.show(u"Title"_s, body, [&clicks] { ++clicks; }));
    EXPECT_EQ(server.body, u"a &lt; b &amp; c.png"_s);
    Q_EMIT server.ActionInvoked(8, u"default"_s);
    Q_EMIT server.ActionInvoked(7, u"default"_s);
    Q_EMIT server.NotificationClosed(7, 2);
    Q_EMIT server.ActionInvoked(7, u"default"_s);
    await(sleepFor(50ms));
    EXPECT_EQ(clicks, 1);

    server.refuses = true;
    EXPECT_THROW(await(notifier.show(u"Title"_s, body, {})), Error);
}

#include "NotifierTest.moc"
