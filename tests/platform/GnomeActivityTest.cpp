#include "platform/linux/wayland/GnomeActivity.h"

#include "platform/KnownApplications.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "support/Await.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedWorkspace.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(GnomeActivityTest, DetectsInputThatMovesTheCaret)
{
    using enum ShellWindows::Purpose;
    auto desktop = std::make_unique<ScriptedWorkspace>();
    ScriptedWorkspace& workspace = *desktop;
    Workspace::install(std::move(desktop));
    ShellWindows windows;
    GnomeActivity activity(windows, X11Keyboard::shared());
    constexpr quint32 here = 1;
    constexpr quint32 elsewhere = 2;
    auto now = std::chrono::steady_clock::now();
    const auto type = [&](quint32 window, ShellWindows::Purpose purpose) {
        Q_EMIT windows.typed(window, purpose, now += 1s);
    };

    type(here, text);
    const auto typed = now;
    type(here, copy);
    EXPECT_EQ(activity.lastTyped(), typed) << "after saving between two sentences, the next one still needs a space";
    EXPECT_EQ(activity.lastKey(), now) << "in a terminal, the same key ends the line";
    type(elsewhere, text);

    const Application letter = applicationOfClass(u"org.gnome.TextEditor"_s);
    const Application browser = applicationOfClass(u"firefox"_s);
    const auto movedIn = [&](const Application& application) { return activity.movesIn(here).lastMoveIn(application); };
    const auto workedIn = [&](Application application) {
        application.window = here;
        return activity.lastActiveIn(application);
    };
    EXPECT_EQ(workedIn(letter), typed) << "shouldn't count typing in other windows";
    EXPECT_LT(movedIn(browser), typed) << "typing where the text will be pasted";
    EXPECT_LT(activity.movesIn(here).pageSwitch, typed) << "some documents take their title from their first line";
    type(here, tab);
    EXPECT_EQ(movedIn(browser), now) << "the user moved to the next field";
    Q_EMIT windows.targetClicked(here, ShellWindows::Target::tool, now += 1s);
    EXPECT_EQ(movedIn(browser), now);
    EXPECT_LT(movedIn(letter), typed) << "the user clicked a button or a scroll bar";
    workspace.title = letter.name;
    EXPECT_EQ(movedIn(letter), now) << "the title wouldn't show that this opened another note";
    workspace.title.clear();
    EXPECT_LT(workedIn(letter), now) << "the next sentence still needs a space";
    EXPECT_EQ(workedIn(browser), now);
    Q_EMIT windows.targetClicked(here, ShellWindows::Target::inText, now += 1s);
    EXPECT_EQ(movedIn(letter), now);
    Q_EMIT windows.targetClicked(here, ShellWindows::Target::page, now += 1s);
    EXPECT_LT(movedIn(browser), now) << "a notification";
    EXPECT_EQ(activity.movesIn(here).pageSwitch, now);

    const Application player = applicationOfClass(u"org.gnome.Music"_s);
    type(here, page);
    EXPECT_EQ(movedIn(player), now) << "the next tab, which may have the same title";
    EXPECT_LT(movedIn(browser), now) << "the title shows whether the user has come back";
    now = std::chrono::steady_clock::now() - 2s;
    type(elsewhere, underlined);
    const auto movedElsewhere = [&] { return activity.movesIn(elsewhere).lastMoveIn(browser); };
    EXPECT_EQ(movedElsewhere(), now) << "the next field";
    const auto moved = now;
    type(elsewhere, underlined);
    Q_EMIT windows.menuOpened();
    EXPECT_EQ(movedElsewhere(), moved) << "only a menu";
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
    Pasteboard::install(std::make_unique<ScriptedPasteboard>());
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
    EXPECT_TRUE(activity.isBeforeWord({.window = 1})) << "what follows is still there";
    type(undo);
    expect(true, "undone");
    for (const auto purpose : {text, move, tab, field, turn, undo}) {
        Q_EMIT windows.caretPlaced(1, true, true);
        type(purpose);
        expect(false, "until the next report");
        EXPECT_FALSE(activity.isBeforeWord({.window = 1}));
    }
    Q_EMIT windows.caretPlaced(1, true, true);
    Q_EMIT windows.clicked(1, std::chrono::steady_clock::now());
    expect(false, "clicked elsewhere");

    await(Pasteboard::shared().setText(u"nine"_s));
    type(paste);
    expect(true, "the clipboard tells what the user has pasted");
}
