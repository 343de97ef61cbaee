/*
 * Clicks on the program's icon in a real tray and follows which window is shown, in front, or
 * gone. The fixture opens the tray, starts the program and finds the icon by its color; the tests
 * then click at that spot. Windows are told apart by the IDs that xdotool prints, and since the X
 * server and the program react with a delay, nearly every step waits for its effect before the
 * next one.
 */
#include "e2e/Tray.h"
#include "base/Files.h"
#include "base/Json.h"
#include "e2e/User.h"
#include "support/Await.h"

#include <csignal>
#include <gtest/gtest.h>
#include <QApplication>

using namespace Qt::StringLiterals;

namespace {
// The title has to match as a whole, so a window such as "Quorin Chat" doesn't count.
bool settingsAreShown()
{
    return !shownWindow(u"Quorin"_s).isEmpty();
}

/// The window of the icon's menu. Empty if it isn't open. Its window type distinguishes it from the icon and the
/// tooltip, but it has another type when it's opened again.
QString menu()
{
    for (const QString& window :
         output(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--classname"_s, u"^quorin$"_s}).split(u'\n')) {
        // xprop lists several types as "= A, B". With the equals sign, NORMAL only counts if it's
        // the sole type, while a popup menu may have others beside it.
        const QString kind = output(u"xprop"_s, {u"-id"_s, window, u"_NET_WM_WINDOW_TYPE"_s});
        if (kind.endsWith(u"= _NET_WM_WINDOW_TYPE_NORMAL"_s) || kind.contains(u"_POPUP_MENU"_s))
            return window;
    }
    return {};
}

QString frontWindow()
{
    return output(u"xdotool"_s, {u"getactivewindow"_s});
}
} // namespace

class TrayTest : public testing::Test
{
protected:
    // If an ASSERT fails here, GoogleTest skips the test's body, so the tests can use `*icon`
    // without checking it.
    void SetUp() override
    {
        ASSERT_TRUE(tray.open());
        quorin.start();
        ASSERT_TRUE(waitUntil([this] { return (icon = Tray::findIcon()).has_value(); })) << "no icon in the tray";
    }

    // Both callers wait for the program's end first, so it can't write the file while they read
    // it.
    QJsonObject settings() const
    {
        return Json::parseObject(readFile(quorin.home() + u"/.local/share/Quorin/settings.json"_s));
    }

    // The order matters: `user` keeps a reference to `quorin` and adds to its environment, so it
    // has to come after it. On the way out, the program goes before its tray.
    Tray tray;
    Program quorin;
    User user{quorin};
    std::optional<QPoint> icon;
};

TEST_F(TrayTest, EveryEntryPointOpensTheSettings)
{
    ASSERT_TRUE(waitUntil(settingsAreShown));
    click(*icon);
    ASSERT_TRUE(waitUntil([] { return !settingsAreShown(); }));
    // Any sooner, it would be a double click.
    await(sleepFor(std::chrono::milliseconds(QApplication::doubleClickInterval() + 100)));
    click(*icon);
    ASSERT_TRUE(waitUntil(settingsAreShown));
    click({100, 900}); // the desktop, which doesn't take the keyboard
    ASSERT_TRUE(waitUntil([] { return !settingsAreShown(); }));

    // Each round opens the menu if necessary, clicks its first entry, and gives the settings two
    // seconds to appear. If either click got lost, the next round tries again.
    ASSERT_TRUE(waitUntil([&] {
        // A busy program may miss a click. A key isn't an option, because some other window could have the keyboard by
        // then.
        if (menu().isEmpty()) {
            click(*icon, Qt::RightButton);
            (void)staysSo([] { return menu().isEmpty(); }, 2s);
        }
        if (const QString open = menu(); !open.isEmpty()) // its first entry
            output(u"xdotool"_s, {u"mousemove"_s, u"--window"_s, open, u"20"_s, u"12"_s, u"click"_s, u"1"_s});
        return !staysSo([] { return !settingsAreShown(); }, 2s);
    }));
    click({100, 900});
    ASSERT_TRUE(waitUntil([] { return !settingsAreShown(); }));

    // The second process ends on its own, and the first one has to show its settings instead.
    quorin.startAgain();
    ASSERT_TRUE(waitUntil(settingsAreShown));
    ASSERT_TRUE(user.click(u"Quit Quorin"_s));
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    EXPECT_TRUE(settings().value(u"hasRegisteredLoginItem"_s).toBool());
}

TEST_F(TrayTest, ClickingRaisesAHiddenDialog)
{
    ASSERT_TRUE(waitUntil(settingsAreShown));
    const QString settings = shownWindow(u"Quorin"_s);
    ASSERT_TRUE(user.choose(u"AI Provider"_s, u"OpenAI (ChatGPT)"_s));
    ASSERT_TRUE(user.click(u"Set…"_s));
    ASSERT_TRUE(user.sees(u"API Key for OpenAI"_s));
    QString question;
    // The ID is empty while no window is active, so being different from `settings` isn't enough.
    ASSERT_TRUE(waitUntil([&] { return !(question = frontWindow()).isEmpty() && question != settings; }));

    QProcess terminal;
    terminal.start(u"xterm"_s, {u"-geometry"_s, u"250x70+0+0"_s});
    // The empty entry rules out the moment when no window is active. What remains is the terminal.
    ASSERT_TRUE(waitUntil([&] { return !QStringList{{}, question, settings}.contains(frontWindow()); }));
    const QString fromBelow = output(u"xprop"_s, {u"-root"_s, u"_NET_CLIENT_LIST_STACKING"_s});
    // The X server lists the windows from bottom to top, so a later position is higher. xprop
    // prints IDs in hexadecimal and xdotool in decimal: 4194307 has to be looked up as 400003.
    const auto height = [&](const QString& window) { return fromBelow.indexOf(QString::number(window.toUInt(), 16)); };
    EXPECT_GT(height(frontWindow()), height(question)) << fromBelow.toStdString();

    // In the first test, a click hides the open settings. With a question open, it has to bring
    // that to the front.
    click(*icon);
    EXPECT_TRUE(waitUntil([&] { return frontWindow() == question; }));
    terminal.kill();
    terminal.waitForFinished();
}

TEST_F(TrayTest, KeepsRunningAfterItsTerminalCloses)
{
    // SIGHUP is what a closing terminal sends, and it ends a process that doesn't handle it. The
    // icon is the sign of life here.
    kill(pid_t(quorin.processId()), SIGHUP);
    EXPECT_TRUE(staysSo([] { return Tray::findIcon().has_value(); }, 1s));
    // SIGTERM, in contrast, has to lead to an orderly exit with status 0.
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    EXPECT_TRUE(settings().value(u"hasRegisteredLoginItem"_s).toBool());
}
