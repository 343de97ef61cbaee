/*
 * Launches the program as a process of its own and checks what it shows or changes, depending on
 * the settings and the autostart entry that it finds in its home folder. The tests prepare that
 * home before the launch. Where a second launch matters, the first process is ended and awaited,
 * or deliberately left running.
 */
#include "base/Files.h"
#include "base/Json.h"
#include "config/AIProvider.h"
#include "e2e/Tray.h"
#include "e2e/User.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/NotificationServer.h"
#include "support/SessionBus.h"

#include <csignal>
#include <gtest/gtest.h>
#include <QPlainTextEdit>

using namespace Qt::StringLiterals;

TEST(FirstLaunchTest, OpensTheSettingsWithoutATray)
{
    Program quorin;
    User user(quorin);
    // This marks the first launch as done, so the expected window must come from launching by
    // hand.
    quorin.writeSettings();
    quorin.startByHand();
    EXPECT_TRUE(user.sees(u"This Desktop Has No Tray"_s));
}

TEST(FirstLaunchTest, ShowsTheSetupGuideOnlyOnce)
{
    Tray tray;
    ASSERT_TRUE(tray.open());
    Program quorin;
    User user(quorin);
    quorin.start();
    EXPECT_TRUE(user.sees(u"Setup Guide"_s));
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    quorin.startByHand();
    EXPECT_TRUE(user.sees(u"Ask AI"_s));
}

TEST(FirstLaunchTest, ReportsAMissingModelOnLaterLaunches)
{
    const SessionBus session;
    NotificationServer notifications;
    ASSERT_TRUE(notifications.serve());
    HttpServer ollama;
    ollama.answer("/api/tags", R"({"models": []})");
    Program quorin;
    const QJsonObject settings{{u"aiProvider"_s, int(AIProvider::ollama)}, {u"ollamaBaseURL"_s, ollama.url()}};
    writeFile(quorin.home() + u"/.local/share/Quorin/settings.json"_s, Json::compact(settings));

    quorin.start();
    ASSERT_TRUE(ollama.waitForRequests(1));
    ASSERT_TRUE(waitUntil([] { return Workspace::shared().frontmostApplication().has_value(); })) << "no settings";
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    // Handles notifications that have already arrived, or the check below could pass too early.
    turnEventLoop();
    EXPECT_EQ(notifications.title, QString());

    quorin.start();
    EXPECT_TRUE(waitUntil([&] { return notifications.body.contains(u"ollama pull"_s); }));
}

TEST(FirstLaunchTest, PreservesStartAtLoginOnANewComputer)
{
    for (const bool didStart : {true, false}) {
        Program quorin;
        User user(quorin);
        quorin.writeSettings(
            {{u"hasRegisteredLoginItem"_s, true}, {u"loginMachine"_s, didStart ? u"the old one"_s : QString()}});
        quorin.start();
        // Once the settings are open, the program is up. Before that, a missing entry would prove
        // nothing.
        ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
        EXPECT_EQ(QFile::exists(quorin.home() + u"/.config/autostart/quorin.desktop"_s), didStart);
    }
}

TEST(FirstLaunchTest, StartsTheNewVersionAtTheNextLogin)
{
    Program quorin;
    const QString entry = quorin.home() + u"/.config/autostart/quorin.desktop"_s;
    const QByteArray old = "[Desktop Entry]\nExec=\"/old/quorin\" --at-login\nTryExec=/old/quorin\n";
    // Both Exec and TryExec name the old folder, so neither may be left.
    const auto isRenewed = [&] { return !readFile(entry).contains("/old/"); };
    writeFile(entry, old);
    quorin.writeSettings({{u"hasRegisteredLoginItem"_s, true}});
    quorin.start();
    EXPECT_TRUE(waitUntil(isRenewed));

    // The first launch has renewed the entry, so it has to be outdated again for the second.
    writeFile(entry, old);
    quorin.startAgain(); // while the old version is still running
    EXPECT_TRUE(waitUntil(isRenewed));
}

TEST(FirstLaunchTest, DoesNotInterruptTyping)
{
    HttpServer ollama;
    ollama.answer("/api/tags", R"({"models": []})");
    Program quorin;
    quorin.useOllama(ollama.url());
    QPlainTextEdit letter;
    letter.show();
    ASSERT_TRUE(waitUntil([&] { return letter.isActiveWindow(); }));
    Fingers fingers;
    const auto write = [&] {
        fingers.tap("a");
        return letter.isActiveWindow();
    };
    quorin.startByHand();
    // Calling write() first types a letter at every poll, so typing goes on until the program has
    // asked for its models.
    ASSERT_TRUE(waitUntil([&] { return write() && !ollama.requests().empty(); }));
    EXPECT_TRUE(staysSo(write, 1s));
}
