#include "platform/KeyWatcher.h"
#include "platform/linux/wayland/ShellWindows.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QWidget>

using namespace Qt::StringLiterals;

// Uses KWin itself. When an X11 window closes, Xwayland never learns that the user releases Alt.
TEST(PlasmaChordsTest, WorkAfterAltClosesAWindow)
{
    Fingers fingers; // on the X server that KWin's desktop is shown on
    qputenv("DISPLAY", qgetenv("XWAYLAND"));
    HeldKeys held;
    KeyWatcher::shared().setHoldKey(u"Control_R"_s);
    QObject::connect(&KeyWatcher::shared(), &KeyWatcher::changed, [&](HeldKeys keys) { held = keys; });
    ASSERT_TRUE(waitUntil([] { return ShellWindows::shared().isAvailable(); }));
    QWidget letter;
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
    fingers.press({"Control_R", "Shift_L"});
    EXPECT_TRUE(waitUntil([&] { return held == HeldKeys{.hold = true, .shift = true}; }));
    fingers.release();
}
