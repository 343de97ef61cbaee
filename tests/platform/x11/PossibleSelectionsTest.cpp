/*
 * Checks that a letter typed after Ctrl+R counts as a likely selection in the window that got
 * Ctrl+R, but not in another.
 */
#include "platform/linux/activity/PossibleSelections.h"

#include "platform/linux/x11/X11Keyboard.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>

// Many programs reply to an email or reload a page with Ctrl+R.
TEST(PossibleSelectionsTest, ASearchFieldBelongsToItsWindow)
{
    constexpr quint32 inbox = 1, reply = 2;
    X11Keyboard& keyboard = X11Keyboard::shared();
    PossibleSelections selections(keyboard);
    Fingers fingers;
    fingers.press({"Control_L"});
    // noteKey() isn't told about modifiers, so the keyboard must report Ctrl as held before R is
    // noted, and as released before H is.
    ASSERT_TRUE(waitUntil([&] { return keyboard.isHeld({XKB_KEY_Control_L}); }));
    selections.noteKey(inbox, keyboard.code(XKB_KEY_r));
    fingers.release();
    ASSERT_TRUE(waitUntil([&] { return !keyboard.isHeld({XKB_KEY_Control_L}); }));
    selections.noteKey(inbox, keyboard.code(XKB_KEY_h));
    EXPECT_NE(selections.lastLikelyIn(inbox), PossibleSelections::TimePoint());
    selections.noteKey(reply, keyboard.code(XKB_KEY_h));
    EXPECT_EQ(selections.lastLikelyIn(reply), PossibleSelections::TimePoint());
}
