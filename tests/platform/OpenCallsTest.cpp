/*
 * Sends D-Bus messages like those of a desktop and checks which programs OpenCalls then considers
 * to have opened something. One test names programs by their D-Bus names, and the other one by the
 * process that showed a notification. OpenCalls has to exist before the messages are sent, because
 * it notes them as they pass over the bus. A default TimePoint from lastOf() means that nothing
 * was noted.
 */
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

// Both tests share one session bus, which starts before the first and ends after the last, because
// Qt keeps its connection to the session bus for the whole process.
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
    // Sends the call without waiting for an answer. The test registers none of these names, so the
    // message itself is what has to be noticed.
    const auto call = [](const QString& program, const QString& interface, const QString& method,
                         const QVariantList& arguments = {}) {
        QDBusMessage message = QDBusMessage::createMethodCall(program, u"/"_s, interface, method);
        message.setArguments(arguments);
        QDBusConnection::sessionBus().send(message);
    };
    const auto hasOpened = [&](const QString& program) {
        return calls.lastOf({.nativeIdentifier = program}) > OpenCalls::TimePoint();
    };
    call(u"org.example.Files"_s, u"org.freedesktop.Application"_s, u"Activate"_s); // only brings it to the front
    call(u"org.example.Files"_s, u"com.canonical.dbusmenu"_s, u"Event"_s, {1, u"hovered"_s});
    call(u"org.example.Menu"_s, u"com.canonical.dbusmenu"_s, u"Event"_s, {1, u"clicked"_s});
    call(u"org.example.Icon"_s, u"org.kde.StatusNotifierItem"_s, u"Activate"_s);
    call(u"org.example.Chat"_s, u"org.freedesktop.Application"_s, u"Open"_s);
    // A search provider counts for the app whose name its own name extends, here
    // org.example.Rooms. This call is sent last, so when it has been noted, the earlier ones have
    // been seen too, and the checks that expect nothing are meaningful.
    call(u"org.example.Rooms.Search"_s, u"org.gnome.Shell.SearchProvider2"_s, u"ActivateResult"_s);
    EXPECT_TRUE(waitUntil([&] { return hasOpened(u"org.example.Rooms"_s); }));
    for (const QString& program : {u"org.example.Chat"_s, u"org.example.Icon"_s, u"org.example.Menu"_s})
        EXPECT_TRUE(hasOpened(program)) << program.toStdString();
    EXPECT_FALSE(hasOpened(u"org.example.Files"_s));
    // The start of a name isn't enough: org.example.Ch must not match org.example.Chat.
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
    // The types have to fit the signature of Notify, so the ID of the notification to replace is
    // an unsigned 0.
    notify.setArguments({u"Chat"_s, 0U, QString(), u"Ben"_s, QString(), QStringList(), QVariantMap(), -1});
    QDBusPendingCall answer = QDBusConnection::sessionBus().asyncCall(notify);
    // The server answers in this same process, so a blocking call could wait for itself.
    ASSERT_TRUE(waitUntil([&] { return answer.isFinished(); }));
    const auto hasOpened = [&](qint64 process) {
        return calls.lastOf({.processId = process}) > OpenCalls::TimePoint();
    };
    EXPECT_FALSE(hasOpened(getpid()));
    // The server gave 7 to the notification above, so the click belongs to this process and not to
    // its parent.
    Q_EMIT server.ActionInvoked(7, u"default"_s);
    EXPECT_TRUE(waitUntil([&] { return hasOpened(getpid()); }));
    EXPECT_FALSE(hasOpened(getppid()));
    // Nobody saw who showed 8, so the click counts for any process. The parent process serves as
    // an example.
    Q_EMIT server.ActionInvoked(8, u"default"_s); // shown before Quorin started, by any program
    EXPECT_TRUE(waitUntil([&] { return hasOpened(getppid()); }));
}
