#include "platform/KeyWatcher.h"
#include "platform/linux/x11/X11Connection.h"
#include "support/Await.h"
#include "support/NotificationServer.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// GNOME and Cinnamon show notifications without a window, and people can also choose them with the keyboard.
TEST(ChosenNotificationTest, MayOpenAnotherConversation)
{
    const SessionBus session;
    NotificationServer server;
    ASSERT_TRUE(server.serve());
    KeyWatcher& watcher = KeyWatcher::shared();
    const auto before = std::chrono::steady_clock::now();
    EXPECT_LT(watcher.lastNavigated({.window = 1}), before);
    Q_EMIT server.ActionInvoked(1, u"default"_s);
    EXPECT_TRUE(waitUntil([&] { return watcher.lastNavigated({.window = 1}) > before; }));

    // A web page may have the same title for all conversations, but then the browser also asks to be shown.
    const Application browser{.window = X11Connection::shared().root()};
    EXPECT_LT(watcher.lastCaretMove(browser), before);
    X11Connection::shared().notifyWindowManager(browser.window, "_NET_ACTIVE_WINDOW", 1);
    EXPECT_TRUE(waitUntil([&] { return watcher.lastCaretMove(browser) > before; }));
}
