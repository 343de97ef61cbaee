/*
 * Checks that a shortcut which the desktop has grabbed doesn't count as moving to another
 * conversation. A second X connection plays the desktop, and Page_Down, which it doesn't grab,
 * shows that a key with the same modifiers is noticed otherwise.
 */
#include "platform/KeyWatcher.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QWidget>

// Ctrl + Alt + Right opens another workspace, but no other conversation.
TEST(DesktopShortcutTest, DoesNotReachTheWindow)
{
    KeyWatcher& watcher = KeyWatcher::shared();
    X11Connection desktop;
    xcb_grab_key(desktop.get(), false, desktop.root(), XCB_MOD_MASK_CONTROL | XCB_MOD_MASK_1,
                 X11Keyboard::shared().code(XKB_KEY_Right), XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
    // The grab must be in place before the first key.
    desktop.synchronize();
    QWidget chat;
    chat.show();
    const auto isInFront = [&] {
        return Workspace::shared().frontmostApplication().value_or(Application()).window == chat.winId();
    };
    ASSERT_TRUE(waitUntil(isInFront));
    Fingers fingers;
    const auto navigatesWith = [&](const char* key) {
        const auto before = std::chrono::steady_clock::now();
        fingers.press({"Control_L", "Alt_L"});
        fingers.tap(key);
        fingers.release();
        // Waits for the release to arrive, so that the key before it has been noticed too.
        std::ignore = waitUntil([] { return !X11Keyboard::shared().isHeld({XKB_KEY_Alt_L}); });
        return watcher.lastNavigated({.window = quint32(chat.winId())}) > before;
    };
    EXPECT_TRUE(navigatesWith("Page_Down"));
    EXPECT_FALSE(navigatesWith("Right"));
}
