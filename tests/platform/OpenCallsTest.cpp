#include "platform/linux/OpenCalls.h"

#include "support/Await.h"
#include "support/NotificationServer.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCall>
#include <unistd.h>

using namespace Qt::StringLiterals;

class OpenCallsTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { s_bus = std::make_unique<SessionBus>(); }
    static void TearDownTestSuite() { s_bus.reset(); }

    static inline std::unique_ptr<SessionBus> s_bus;
};

// A link to another conversation reaches some messaging apps over D-Bus.
TEST_F(OpenCallsTest, NoticesWhatOpensSomethingInAProgram)
{
    const OpenCalls calls;
    const auto call = [](const QString& program, const QString& interface, const QString& method) {
        QDBusConnection::sessionBus().send(QDBusMessage::createMethodCall(program, u"/"_s, interface, method));
    };
    const auto hasOpened = [&](const QString& program) {
        return calls.lastOf({.nativeIdentifier = program}) > OpenCalls::TimePoint();
    };
    call(u"org.example.Files"_s, u"org.freedesktop.Application"_s, u"Activate"_s); // only brings it to the front
    call(u"org.example.Chat"_s, u"org.freedesktop.Application"_s, u"Open"_s);
    call(u"org.example.Rooms.Search"_s, u"org.gnome.Shell.SearchProvider2"_s, u"ActivateResult"_s);
    EXPECT_TRUE(waitUntil([&] { return hasOpened(u"org.example.Rooms"_s); }));
    EXPECT_TRUE(hasOpened(u"org.example.Chat"_s));
    EXPECT_FALSE(hasOpened(u"org.example.Files"_s));
    EXPECT_FALSE(hasOpened(u"org.example.Ch"_s));
}

TEST_F(OpenCallsTest, NoticesWhoseNotificationTheUserChooses)
{
    NotificationServer server;
    ASSERT_TRUE(server.serve());
    const OpenCalls calls;
    QDBusMessage notify =
        QDBusMessage::createMethodCall(u"org.freedesktop.Notifications"_s, u"/org/freedesktop/Notifications"_s,
                                       u"org.freedesktop.Notifications"_s, u"Notify"_s);
    notify.setArguments({u"Chat"_s, 0U, QString(), u"Ben"_s, QString(), QStringList(), QVariantMap(), -1});
    QDBusPendingCall answer = QDBusConnection::sessionBus().asyncCall(notify);
    ASSERT_TRUE(waitUntil([&] { return answer.isFinished(); }));
    const auto hasOpened = [&](qint64 process) {
        return calls.lastOf({.processId = process}) > OpenCalls::TimePoint();
    };
    EXPECT_FALSE(hasOpened(getpid()));
    Q_EMIT server.ActionInvoked(7, u"default"_s);
    EXPECT_TRUE(waitUntil([&] { return hasOpened(getpid()); }));
    EXPECT_FALSE(hasOpened(getppid()));
}
