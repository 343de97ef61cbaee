#include "platform/linux/OpenCalls.h"

#include "support/Await.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>

using namespace Qt::StringLiterals;

// A link to another conversation reaches some messaging apps over D-Bus.
TEST(OpenCallsTest, NoticesWhatOpensSomethingInAProgram)
{
    const SessionBus bus;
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
