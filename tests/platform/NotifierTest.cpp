/*
 * Shows notifications through LinuxNotifier on a private session bus, first without a server and
 * then with one whose abilities change. The server keeps what it received last, so each call to
 * show() is checked before the next one.
 */
#include "base/Error.h"
#include "platform/linux/LinuxNotifier.h"
#include "support/Await.h"
#include "support/NotificationServer.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(NotifierTest, ShowsPlainTextAndReportsClicks)
{
    const SessionBus session;
    LinuxNotifier notifier;
    EXPECT_FALSE(notifier.isAvailable());
    // Without a server, this has to finish without an error.
    await(notifier.show(u"Nobody"_s, u"listens"_s, {}, {}));

    NotificationServer server;
    ASSERT_TRUE(server.serve());
    EXPECT_TRUE(notifier.isAvailable());

    const QString body = u"a < b & c.png"_s;
    await(notifier.show(u"Screenshot Renamed"_s, body, {}, Notifier::Sound::standard));
    EXPECT_EQ(server.title, u"Screenshot Renamed"_s);
    EXPECT_EQ(server.body, body);
    EXPECT_TRUE(server.actions.isEmpty());
    EXPECT_TRUE(server.hints.contains(u"sound-name"_s));

    // Once the server understands markup, the same body has to be escaped, or its < and & would be
    // read as markup.
    server.capabilities = {u"actions"_s, u"body-markup"_s};
    int clicks = 0;
    await(notifier.show(u"Title"_s, body, [&clicks] { ++clicks; }, Notifier::Sound::none));
    EXPECT_EQ(server.body, u"a &lt; b &amp; c.png"_s);
    EXPECT_EQ(server.actions, (QStringList{u"default"_s, u"Open"_s}));
    EXPECT_FALSE(server.hints.contains(u"sound-name"_s));
    // Only the second signal may count: 8 is another notification, and the last click comes after
    // 7 was closed.
    Q_EMIT server.ActionInvoked(8, u"default"_s);
    Q_EMIT server.ActionInvoked(7, u"default"_s);
    Q_EMIT server.NotificationClosed(7, 2);
    Q_EMIT server.ActionInvoked(7, u"default"_s);
    EXPECT_TRUE(waitUntil([&] { return clicks > 0; }));
    EXPECT_TRUE(staysSo([&] { return clicks == 1; }, 50ms));

    server.refuses = true;
    EXPECT_THROW(await(notifier.show(u"Title"_s, body, {}, {})), Error);
}
