/*
 * Sends keys and pointer movements to the X server that shows KWin's desktop, then checks what
 * KeyWatcher, UserActivity and DictationSpacing conclude from them. The first test follows one
 * Wayland window throughout and compares moments noted between its steps with the times that the
 * watchers report, so its order matters. The other tests ask KeyWatcher which keys exist and
 * whether a special window has taken the keyboard.
 */
#include "dictation/DictationSpacing.h"
#include "platform/KeyWatcher.h"
#include "platform/linux/activity/UserActivity.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QPlainTextEdit>
#include <QProcess>
#include <xcb/xtest.h>

using namespace Qt::StringLiterals;

// Uses KWin itself. It reports everything that the user does, except what they type.
TEST(PlasmaActivityTest, SeparatesSentencesUntilTheCursorMoves)
{
    Fingers fingers; // on the X server that KWin's desktop is shown on
    X11Connection screen;
    // The two objects above have to exist before this, because they belong to the outer X server.
    // What connects from here on reaches Xwayland inside KWin's desktop.
    qputenv("DISPLAY", qgetenv("XWAYLAND"));
    ASSERT_TRUE(waitUntil([] { return ShellWindows::shared().isAvailable(); }));
    QPlainTextEdit letter;
    letter.showMaximized();
    const auto front = [] { return Workspace::shared().frontmostApplication().value_or(Application()); };
    ASSERT_TRUE(waitUntil([&] { return front().window > ShellWindows::firstNonX11Number; }));
    const Application target = front();
    const auto dictate = [&] {
        fingers.press({"Control_R", "Shift_L"});
        await(sleepFor(400ms));
        fingers.release();
        await(sleepFor(500ms));
    };
    const auto movePointer = [&] {
        // Moves to x = 309, 318 and 327. A later call begins at 309 again, so it causes motion
        // although the last one ended at 327.
        for (const int step : {1, 2, 3}) {
            xcb_test_fake_input(screen.get(), XCB_MOTION_NOTIFY, 0, 0, screen.root(), qint16(300 + 9 * step), 300, 0);
            xcb_flush(screen.get());
            await(sleepFor(150ms));
        }
    };

    // Older versions of KWin only report shortcuts.
    const std::tuple<std::vector<const char*>, QString> keysBetween[] = {
        {{}, u" Two."_s}, {{"a"}, u" Two."_s}, {{"Control_L", "Home"}, u"Two."_s}};
    DictationSpacing sentence;
    for (const auto& [keys, second] : keysBetween) {
        SCOPED_TRACE(second.toStdString());
        // Each round starts with a new paste, so the keys of the round before are older than it
        // and can't influence the result. The pointer and the dictation keys are used in all
        // rounds and mustn't remove the space.
        sentence.notePaste(u"One."_s, target, std::chrono::steady_clock::now());
        for (const char* key : keys)
            fingers.press({key});
        fingers.release();
        movePointer();
        dictate();
        EXPECT_EQ(sentence.following(u"Two."_s, {.target = target}, {}), second);
    }

    // In an X11 window, such as Quorin's own, the user may type the next request.
    const auto beforeRequest = std::chrono::steady_clock::now();
    QProcess panel;
    panel.start(u"xterm"_s);
    // Without any window in front, front() has the number 0, which would also be below the limit
    // for X11 windows.
    ASSERT_TRUE(waitUntil([&] { return front().window != 0 && front().window < ShellWindows::firstNonX11Number; }));
    for (const char* key : {"a", "b", "Return"})
        fingers.tap(key);
    await(sleepFor(500ms));
    panel.kill();
    panel.waitForFinished();
    ASSERT_TRUE(waitUntil([&] { return front().window == target.window; }));
    // Late reports about the typing in xterm get time to arrive. Otherwise the next check could
    // pass too early.
    await(sleepFor(500ms));
    EXPECT_LT(KeyWatcher::shared().lastInputIn(target), beforeRequest);

    // A text that was requested before this no longer belongs there.
    const auto before = std::chrono::steady_clock::now();
    EXPECT_LT(KeyWatcher::shared().lastMoveIn(target), before);
    fingers.press({"Control_L", "Right"});
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return KeyWatcher::shared().lastMoveIn(target) > before; }));

    UserActivity& activity = UserActivity::shared();
    const std::tuple<std::vector<const char*>, bool, bool> keys[] = {
        {{"Control_L", "a"}, true, true},  {{"Control_L", "c"}, true, true},   {{"Control_L", "v"}, false, false},
        {{"Control_L", "z"}, true, false}, {{"Control_L", "v"}, false, false}, {{"Control_L", "f"}, true, true},
    };
    // The moment "before" stays the same for all rows, so a false after a true means that the
    // reported time went back. Control+A and Control+C leave both times later than it, Control+V
    // withdraws both, Control+Z then renews only the possible selection, and after another
    // Control+V, Control+F renews both.
    for (const auto& [pressed, isPossible, isLikely] : keys) {
        SCOPED_TRACE(pressed.back());
        for (const char* key : pressed)
            fingers.press({key});
        fingers.release();
        await(sleepFor(500ms));
        EXPECT_EQ(activity.lastPossibleSelection(target.window) > before, isPossible);
        EXPECT_EQ(activity.lastLikelySelection(target.window) > before, isLikely);
    }

    // KWin has no effects here, so it doesn't report clicks.
    const auto beforeMouse = std::chrono::steady_clock::now();
    movePointer();
    EXPECT_GT(activity.lastPossibleSelection(target.window), beforeMouse);
    EXPECT_LT(activity.lastLikelySelection(target.window), beforeMouse);
}

TEST(PlasmaActivityTest, DoesNotOfferTheMenuKey)
{
    qputenv("DISPLAY", qgetenv("XWAYLAND"));
    // This key is the counterpart: a watcher that knew no keys at all would pass the next check,
    // too.
    EXPECT_TRUE(KeyWatcher::shared().hasKey(u"Pause"_s));
    EXPECT_FALSE(KeyWatcher::shared().hasKey(u"Menu"_s));
}

TEST(PlasmaActivityTest, WaitsUntilTheLauncherCloses)
{
    qputenv("DISPLAY", qgetenv("XWAYLAND"));
    KeyWatcher& keys = KeyWatcher::shared();
    // Qt passes this name to the compositor as the window's application ID, so it has to be set
    // before the window is shown.
    QGuiApplication::setDesktopFileName(u"krunner"_s);
    QPlainTextEdit launcher;
    launcher.show();
    ASSERT_TRUE(waitUntil([&] { return keys.isKeyboardTaken(0); }));
    EXPECT_FALSE(keys.isKeyboardTaken(ShellWindows::shared().front()->id))
        << "a text that was dictated there would wait, too";

    launcher.close();
    // The keyboard has to be free again first, or the last check would pass because of the
    // launcher instead of the lock screen.
    EXPECT_TRUE(waitUntil([&] { return !keys.isKeyboardTaken(0); }));
    QGuiApplication::setDesktopFileName(u"kwin_wayland"_s); // as the lock screen
    QPlainTextEdit lockScreen;
    lockScreen.show();
    EXPECT_TRUE(waitUntil([&] { return keys.isKeyboardTaken(0); })) << "a text would be pasted there";
}
