/*
 * Feeds window and keyboard events to a GnomeActivity and checks what it concludes about the last
 * input, pointer moves, selections and the text before the cursor. Nearly all events are signals
 * of a local ShellWindows that a test emits itself with a time of its choice, so the order and
 * spacing of events decide each result. One test also reports windows over the session bus, in the
 * role of the shell. The desktop variables and the bus are set up once for the suite, before a
 * test builds these objects.
 */
#include "platform/linux/activity/GnomeActivity.h"

#include "platform/KnownApplications.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "support/Await.h"
#include "support/ScriptedPasteboard.h"
#include "support/SessionBus.h"

#include <gtest/gtest.h>
#include <QDBusConnection>
#include <QDBusMessage>

using namespace Qt::StringLiterals;

namespace {
class GnomeActivityTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        qputenv("XDG_SESSION_TYPE", "wayland");
        qputenv("XDG_CURRENT_DESKTOP", "GNOME");
        // Being static, the bus outlives this function. A plain local would end on return, before
        // the first test runs.
        static const SessionBus session;
    }
};
} // namespace

TEST_F(GnomeActivityTest, KnowsWhereTheUserHasOnlyTyped)
{
    using enum ShellWindows::Purpose;
    ShellWindows windows;
    GnomeActivity activity(windows, X11Keyboard::shared());
    const Application letter{.processId = 10, .window = 1};
    auto now = std::chrono::steady_clock::now();
    // The clock advances before each signal, so after a call `now` is exactly the time of the
    // latest event. The expectations below rely on that.
    const auto type = [&](quint32 window, ShellWindows::Purpose purpose) {
        Q_EMIT windows.typed(window, purpose, now += 1s);
    };

    type(1, write);
    // A copy is kept because the next event moves `now` on. The key that stays in place must leave
    // the last input at this earlier time.
    const auto typed = now;
    type(1, stay);
    EXPECT_EQ(activity.lastInputIn(letter), typed) << "after saving between two sentences, the next one needs a space";
    type(2, move);
    EXPECT_EQ(activity.lastInputIn(letter), typed) << "shouldn't count other windows";
    // The only move so far was in window 2, so it must not show up as a move in window 1.
    EXPECT_LT(activity.lastMoveIn(letter), typed);
    for (const auto purpose : {move, select}) {
        type(1, purpose);
        EXPECT_EQ(activity.lastMoveIn(letter), now);
    }
    Q_EMIT windows.clicked(1, now += 1s, 10);
    EXPECT_EQ(activity.lastMoveIn(letter), now);
    const auto clicked = now;
    // Neither process -1 nor process 11 is the letter's process 10, so both clicks leave the last
    // move around the letter at the earlier click in window 1.
    for (const auto& [window, processId] : {std::pair(0, -1), {3, 11}}) {
        Q_EMIT windows.clicked(window, now += 1s, processId);
        EXPECT_EQ(activity.lastMoveAround(letter), clicked) << "people may work in other programs";
    }
    // Process 0 and the letter's own process 10 count as moves around the letter, but not in it,
    // because the clicks are not in window 1.
    for (const auto& [window, processId] : {std::pair(0, 0), {2, 10}}) { // a notification, and a list of contacts
        Q_EMIT windows.clicked(window, now += 1s, processId);
        EXPECT_EQ(activity.lastMoveIn(letter), clicked);
        EXPECT_EQ(activity.lastMoveAround(letter), now);
    }
}

TEST_F(GnomeActivityTest, KnowsWhetherTheUserHasLeftTheEndOfTheText)
{
    // The shell gets a connection of its own, separate from the one that receives its reports.
    auto shell = QDBusConnection::connectToBus(QDBusConnection::SessionBus, u"shell"_s);
    ASSERT_TRUE(shell.registerService(u"org.gnome.Shell"_s));
    ShellWindows windows;
    GnomeActivity activity(windows, X11Keyboard::shared());
    const auto report = [&](const QString& method, const QString& what) {
        QDBusMessage call = QDBusMessage::createMethodCall(u"com.quorin.Quorin"_s, u"/org/quorin/Windows"_s,
                                                           u"org.quorin.Windows"_s, method);
        call.setArguments({what});
        shell.send(call);
    };
    report(u"tell"_s, uR"({"windows": [{"id": "1"}, {"id": "2", "isFront": true}]})"_s);
    report(u"point"_s, u"[20, 30]"_s);
    // The pointer at 20, 30 lies within window 1, whose place spans 0 to 100 both ways. Window 1
    // comes to the front without a click, so no move in it may be recorded.
    report(u"tell"_s, uR"({"windows": [{"id": "1", "isFront": true, "place": [0, 0, 100, 100]}, {"id": "2"}]})"_s);
    // The reports arrive asynchronously. Window 2 was in front in the first one, so an active
    // first window shows that the last one has been handled.
    ASSERT_TRUE(waitUntil([&] { return !windows.all().isEmpty() && windows.all().first().isActive; }));
    const Application active{.window = windows.all().first().id};
    const Application terminal{.kind = ApplicationKind::terminal, .window = active.window};
    const Application other{.window = windows.all().last().id};
    // The events below share this one time. A last input equal to it means that the event counted,
    // and an earlier one means that it didn't.
    const auto now = std::chrono::steady_clock::now();
    EXPECT_EQ(activity.lastMoveIn(active), std::chrono::steady_clock::time_point()) << "the pointer has only moved";

    Q_EMIT windows.clicked(other.window, now, 10);
    EXPECT_LT(activity.lastInputIn(other), now) << "the user returns to this window";
    Q_EMIT windows.typed(active.window, ShellWindows::Purpose::moveToEnd, now);
    EXPECT_LT(activity.lastInputIn(active), now);
    Q_EMIT windows.clicked(active.window, now, 10);
    EXPECT_EQ(activity.lastInputIn(active), now);
    // The same window and the same click give a different answer here, just because the
    // application is a terminal.
    EXPECT_LT(activity.lastInputIn(terminal), now);
    // For a letter, a key that stays in place isn't input, as the first test shows. In a terminal
    // it is.
    Q_EMIT windows.typed(active.window, ShellWindows::Purpose::stay, now); // maybe Ctrl+C
    EXPECT_EQ(activity.lastInputIn(terminal), now);
}

TEST_F(GnomeActivityTest, KnowsWhenTextMayBeSelected)
{
    using enum ShellWindows::Purpose;
    ShellWindows windows;
    GnomeActivity activity(windows, X11Keyboard::shared());
    constexpr quint32 here = 1;
    auto now = std::chrono::steady_clock::now();
    const auto type = [&](ShellWindows::Purpose purpose) { Q_EMIT windows.typed(here, purpose, now += 1s); };
    const auto click = [&] { Q_EMIT windows.clicked(here, now += 1s, 10); };
    // True only if the latest event itself made a selection possible, since an older selection
    // would have an earlier time than `now`.
    const auto isPossible = [&] { return activity.lastPossibleSelection(here) == now; };

    // Undo can bring back a selection only if there was one before, so here neither it nor the
    // single click counts.
    type(undo);
    click();
    EXPECT_FALSE(isPossible()) << "nothing was selected before";
    type(select);
    EXPECT_TRUE(isPossible());
    EXPECT_EQ(activity.lastLikelySelection(here), now);
    const auto selected = now;
    type(stay);
    click();
    EXPECT_EQ(activity.lastPossibleSelection(here), selected) << "copied with a button";
    EXPECT_EQ(activity.lastLikelySelection(here), UserActivity::TimePoint()) << "or a click in the text";
    EXPECT_TRUE(activity.isDeselected(here));
    // The undo that ends the first round restores the selection, which gives the move in the
    // second round something to end.
    for (const auto end : {write, move}) {
        type(end);
        EXPECT_EQ(activity.lastPossibleSelection(here), UserActivity::TimePoint());
        EXPECT_TRUE(activity.isDeselected(here));
        type(undo);
        EXPECT_TRUE(isPossible()) << "what was replaced is selected again";
    }

    // The last undo has left a selection possible. Writing ends it, so that the result below comes
    // from the drag alone.
    type(write);
    click();
    // This signal carries neither a window nor a time, so the selection gets those of the click
    // before it.
    Q_EMIT windows.dragged();
    EXPECT_TRUE(isPossible());
    EXPECT_EQ(activity.lastLikelySelection(here), UserActivity::TimePoint()) << "it may have been a scroll bar";
    type(write);
    click();
    // `click` would leave a full second between the two clicks. Only the short gap of 100 ms makes
    // them a double click.
    Q_EMIT windows.clicked(here, now += 100ms, 10);
    EXPECT_TRUE(isPossible()) << "a double click";
}

TEST_F(GnomeActivityTest, IgnoresQuorinsKeystrokes)
{
    using enum ShellWindows::Purpose;
    ShellWindows windows;
    GnomeActivity activity(windows, X11Keyboard::shared());
    const auto type = [&] { Q_EMIT windows.typed(1, write, std::chrono::steady_clock::now()); };
    // The signal for one of Quorin's own keys may arrive before or after the end of its typing is
    // noted. Both must be ignored.
    for (const bool isToldLate : {false, true}) {
        activity.noteOwnKeys(true);
        if (!isToldLate)
            type();
        activity.noteOwnKeys(false);
        if (isToldLate)
            type();
        EXPECT_EQ(activity.lastKey(), UserActivity::TimePoint()) << isToldLate;
    }
    // There's no pause before this key, so ignoring a late one must not swallow the user's next
    // one.
    type();
    EXPECT_NE(activity.lastKey(), UserActivity::TimePoint());
}

TEST_F(GnomeActivityTest, SeparatesADictationFromATypedWord)
{
    using enum ShellWindows::Purpose;
    Pasteboard::install(std::make_unique<ScriptedPasteboard>());
    // The round that pastes depends on this text: it ends in a letter, so a space is needed after
    // it.
    await(Pasteboard::shared().setText(u"nine"_s));
    ShellWindows windows;
    // A keyboard of its own keeps the paste noted below away from the shared one that the other
    // tests use.
    X11Keyboard keyboard;
    GnomeActivity activity(windows, keyboard);
    const auto type = [&](ShellWindows::Purpose purpose) {
        Q_EMIT windows.typed(1, purpose, std::chrono::steady_clock::now());
    };
    const auto expect = [&](bool expected, const char* when) {
        EXPECT_EQ(activity.textBefore({.window = 1}).needsSpace(), expected) << when;
    };

    expect(false, "nothing is known");
    // Each round starts over with a key after which no space is needed. Only a single letter
    // followed by a space is then taken to be within a sentence.
    for (const auto purpose : {writeLetter, writeWord, paste}) {
        type(write);
        expect(false, "a new line");
        type(purpose);
        type(stay);
        expect(true, "a word");
        type(writeSpace);
        expect(false, "a space");
        EXPECT_EQ(activity.textBefore({.window = 1}).isWithinSentence(), purpose == writeLetter);
    }
    type(writeLetter);
    type(writeQuote);
    expect(true, "a quotation");
    EXPECT_FALSE(activity.textBefore({.window = 2}).needsSpace());
    EXPECT_FALSE(activity.textBefore({.kind = ApplicationKind::terminal, .window = 1}).needsSpace());
    // This paste is reported by the keyboard, not by a window signal. Undoing it must bring back
    // the state after the quotation mark.
    keyboard.notePaste(1, u"\n"_s);
    expect(false, "Quorin has pasted a line break");
    type(undo);
    expect(true, "undone");
    type(move);
    expect(false, "moved elsewhere");
    // The class gives no window, so it's set by hand to look at the same events as above. In this
    // program the earlier move doesn't discard the known text, but a move to the start does.
    Application writer = applicationOfClass(u"libreoffice-writer"_s);
    writer.window = 1;
    EXPECT_TRUE(activity.textBefore(writer).needsSpace()) << "it may only have been a menu";
    type(moveToStart);
    EXPECT_FALSE(activity.textBefore(writer).needsSpace());
}
