#include "platform/linux/activity/GnomeActivity.h"

#include "platform/linux/x11/X11Keyboard.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(GnomeActivityTest, KnowsWhereTheUserHasOnlyTyped)
{
    using enum ShellWindows::Purpose;
    ShellWindows windows;
    GnomeActivity activity(windows, X11Keyboard::shared());
    const Application letter{.window = 1};
    auto now = std::chrono::steady_clock::now();
    const auto type = [&](quint32 window, ShellWindows::Purpose purpose) {
        Q_EMIT windows.typed(window, purpose, now += 1s);
    };

    type(1, text);
    const auto typed = now;
    type(1, copy);
    EXPECT_EQ(activity.lastInputIn(letter), typed) << "after saving between two sentences, the next one needs a space";
    type(2, move);
    EXPECT_EQ(activity.lastInputIn(letter), typed) << "shouldn't count other windows";
    EXPECT_LT(activity.lastMoveIn(letter), typed);
    for (const auto purpose : {move, select, tab, turn}) {
        type(1, purpose);
        EXPECT_EQ(activity.lastMoveIn(letter), now);
    }
    Q_EMIT windows.clicked(1, now += 1s);
    EXPECT_EQ(activity.lastMoveIn(letter), now);
    Q_EMIT windows.clicked(0, now += 1s); // a notification
    EXPECT_LT(activity.lastMoveIn(letter), now);
    EXPECT_EQ(activity.lastMoveAround(letter), now);
}

TEST(GnomeActivityTest, KnowsWhenTextMayBeSelected)
{
    using enum ShellWindows::Purpose;
    ShellWindows windows;
    GnomeActivity activity(windows, X11Keyboard::shared());
    constexpr quint32 here = 1;
    auto now = std::chrono::steady_clock::now();
    const auto type = [&](ShellWindows::Purpose purpose) { Q_EMIT windows.typed(here, purpose, now += 1s); };
    const auto click = [&](ShellWindows::Target target) { Q_EMIT windows.targetClicked(here, target, now += 1s); };
    const auto isPossible = [&] { return activity.lastPossibleSelection(here) == now; };

    type(undo);
    EXPECT_FALSE(isPossible()) << "nothing was selected before";
    for (const auto purpose : {select, selectBack}) {
        type(purpose);
        EXPECT_TRUE(isPossible());
        EXPECT_NE(activity.lastPossibleSelection(2), now);
        const auto selected = now;
        type(copy);
        EXPECT_EQ(activity.lastPossibleSelection(here), selected) << "copying doesn't change what's selected";
        for (const auto end : {text, move}) {
            type(end);
            EXPECT_EQ(activity.lastPossibleSelection(here), UserActivity::TimePoint());
            type(undo);
            EXPECT_TRUE(isPossible()) << "what was replaced is selected again";
        }
    }

    click(ShellWindows::Target::inText);
    EXPECT_EQ(activity.lastPossibleSelection(here), UserActivity::TimePoint());
    click(ShellWindows::Target::tool);
    EXPECT_TRUE(isPossible()) << "that may have been the undo button";
    // The extension takes a moment to find out where a click that activates the window has landed.
    const auto pressed = now += 1s;
    Q_EMIT windows.maybeSelected(here, pressed);
    Q_EMIT windows.targetClicked(here, ShellWindows::Target::inText, pressed);
    EXPECT_TRUE(isPossible()) << "a drag that began with this click";
}

TEST(GnomeActivityTest, IgnoresQuorinsKeystrokes)
{
    using enum ShellWindows::Purpose;
    ShellWindows windows;
    GnomeActivity activity(windows, X11Keyboard::shared());
    const auto type = [&] { Q_EMIT windows.typed(1, text, std::chrono::steady_clock::now()); };
    for (const bool isToldLate : {false, true}) {
        activity.noteOwnKeys(true);
        if (!isToldLate)
            type();
        activity.noteOwnKeys(false);
        if (isToldLate)
            type();
        EXPECT_EQ(activity.lastKey(), UserActivity::TimePoint()) << isToldLate;
    }
    type();
    EXPECT_NE(activity.lastKey(), UserActivity::TimePoint());
}

TEST(GnomeActivityTest, DetectsACaretAfterAWord)
{
    using enum ShellWindows::Purpose;
    ShellWindows windows;
    X11Keyboard keyboard;
    GnomeActivity activity(windows, keyboard);
    const auto type = [&](ShellWindows::Purpose purpose) {
        Q_EMIT windows.typed(1, purpose, std::chrono::steady_clock::now());
    };
    const auto isAfterWord = [&] { return activity.isAfterWord({.window = 1}); };
    const auto expect = [&](bool expected, const char* when) { EXPECT_EQ(isAfterWord(), expected) << when; };

    expect(false, "nothing is known");
    Q_EMIT windows.caretPlaced(1, true, true);
    expect(true, "reported");
    EXPECT_FALSE(activity.isAfterWord({.window = 2}));
    EXPECT_FALSE(activity.isAfterWord({.kind = ApplicationKind::terminal, .window = 1}));
    type(copy);
    expect(true, "copied");
    // Text Editor doesn't report changes that weren't typed.
    keyboard.notePaste(1, u"\n"_s);
    expect(false, "Quorin has pasted a line break");
    type(undo);
    expect(true, "undone");
    for (const auto purpose : {text, move, tab, field, turn, undo}) {
        Q_EMIT windows.caretPlaced(1, true, true);
        type(purpose);
        expect(false, "until the next report");
    }
    Q_EMIT windows.caretPlaced(1, true, true);
    Q_EMIT windows.clicked(1, std::chrono::steady_clock::now());
    expect(false, "clicked elsewhere");
}
