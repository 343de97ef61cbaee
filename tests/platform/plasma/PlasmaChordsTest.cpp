#include "platform/KeyWatcher.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QProcess>

using namespace Qt::StringLiterals;

// Uses KWin itself. If Alt closes an X11 window or opens a menu, Xwayland never learns that the user releases it.
TEST(PlasmaChordsTest, WorkAfterAltWasUsed)
{
    Fingers fingers; // on the X server that KWin's desktop is shown on
    qputenv("DISPLAY", qgetenv("XWAYLAND"));
    HeldKeys held;
    KeyWatcher::shared().setHoldKey(u"Control_R"_s);
    QObject::connect(&KeyWatcher::shared(), &KeyWatcher::changed, [&](HeldKeys keys) { held = keys; });
    ASSERT_TRUE(waitUntil([] { return ShellWindows::shared().isAvailable(); }));
    QMainWindow letter;
    QMenu& file = *letter.menuBar()->addMenu(u"&File"_s);
    file.addAction(u"Save"_s);
    letter.show();
    ASSERT_TRUE(waitUntil([&] { return letter.isActiveWindow(); }));
    QProcess terminal;
    terminal.start(u"xterm"_s, {});
    ASSERT_TRUE(waitUntil([&] { return !letter.isActiveWindow(); }));

    fingers.press({"Alt_L"});
    ASSERT_TRUE(waitUntil([&] { return held.alt; }));
    terminal.kill();
    ASSERT_TRUE(waitUntil([&] { return letter.isActiveWindow(); }));
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return !held.alt; }));
    const auto isChordReported = [&] {
        fingers.press({"Control_R", "Shift_L"});
        const bool isReported = !staysSo([&] { return held != HeldKeys{.hold = true, .shift = true}; }, 1s);
        fingers.release();
        return isReported && waitUntil([&] { return held == HeldKeys{}; });
    };
    EXPECT_TRUE(isChordReported());

    fingers.press({"Alt_L", "f"});
    ASSERT_TRUE(waitUntil([&] { return file.isVisible(); }));
    fingers.release();
    fingers.tap("Escape");
    EXPECT_TRUE(waitUntil([&] { return !file.isVisible() && !held.alt; }));
    // If KWin hasn't given the keyboard back yet, the user presses the keys again.
    EXPECT_TRUE(waitUntil(isChordReported));
}
