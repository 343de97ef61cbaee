/*
 * Checks what the key watcher concludes from real keys and clicks: when the user last wrote or
 * moved in a window, and what stands before the cursor. Fields with the keyboard receive the
 * input, and the tests then ask the watcher about an application that's described by little more
 * than its window ID. Most checks compare the watcher's times with one taken just before the
 * input. Some change the application's kind or class and ask about the same window again, since
 * the same events mean something else in a terminal or in Writer.
 */
#include "platform/KeyWatcher.h"
#include "platform/KnownApplications.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/Pasteboard.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QLineEdit>
#include <QProcess>

using namespace Qt::StringLiterals;

namespace {
using Keys = std::vector<const char*>;

/// A field that has the keyboard.
class Field : public QLineEdit
{
public:
    // Returns only when the window is in front and Qt has given the field the focus. These happen
    // separately, and keys sent before both could go elsewhere.
    Field()
    {
        show();
        setFocus();
        EXPECT_TRUE(waitUntil([&] {
            return Workspace::shared().frontmostApplication().value_or(Application()).window == winId() && hasFocus();
        }));
        QCoreApplication::processEvents(); // the watcher has to notice each active window
    }

    // Only the window is set, so a test that needs a terminal changes the kind in its copy.
    Application application() const { return {.window = quint32(winId())}; }
};

// The keys stay down until the last one is pressed, so modifiers have to come first in the list.
void press(const Keys& keys)
{
    Fingers fingers;
    for (const char* key : keys)
        fingers.press({key});
    fingers.release();
}

/// The place is relative to the window, or to the screen if there's none.
void click(quint32 window, QPoint place, int button = 1)
{
    const QStringList target = window ? QStringList{u"--window"_s, QString::number(window)} : QStringList();
    // execute() waits until xdotool has ended, so the click has been sent when this returns.
    QProcess::execute(u"xdotool"_s, QStringList{u"mousemove"_s} + target +
                                        QStringList{QString::number(place.x()), QString::number(place.y()), u"click"_s,
                                                    QString::number(button)});
}
} // namespace

TEST(X11ActivityTest, KnowsWhichKeysOnlyWriteText)
{
    KeyWatcher& watcher = KeyWatcher::shared();
    X11Connection desktop;
    // The grab takes Ctrl+Alt+F9 away from the window with the keyboard, as a desktop does with
    // its own shortcuts. It lasts as long as this connection.
    xcb_grab_key(desktop.get(), false, desktop.root(), XCB_MOD_MASK_CONTROL | XCB_MOD_MASK_1,
                 X11Keyboard::shared().code(XKB_KEY_F9), XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
    // The server has to know the grab before the keys arrive, which come through another
    // connection.
    desktop.synchronize();
    const Field field;
    // Each effect stands for a pair of answers below: "writes" changes only the time of the last
    // input, "movesToEnd" only that of the last move, "moves" changes both and "nothing" neither.
    enum class Effect { nothing, writes, moves, movesToEnd };
    using enum Effect;
    const std::pair<Keys, Effect> cases[] = {
        {{"a"}, writes},
        {{"Shift_L", "a"}, writes},
        {{"Return"}, writes},
        {{"BackSpace"}, writes},
        {{"Control_L", "v"}, writes},
        {{"Control_L", "z"}, writes},
        {{"Control_L", "c"}, writes}, // in a terminal, it ends the line
        {{"Control_L", "s"}, nothing},
        {{"Control_L", "b"}, nothing},
        {{"Control_L", "minus"}, nothing},
        {{"Control_L"}, nothing},
        {{"Control_R", "Shift_L"}, nothing},
        {{"Super_L", "Left"}, nothing},
        {{"Control_L", "Alt_L", "Page_Down"}, moves},
        {{"Up"}, moves},
        {{"Shift_L", "Left"}, moves},
        {{"Tab"}, moves},
        {{"Escape"}, moves},
        {{"End"}, movesToEnd},
        {{"Control_L", "End"}, movesToEnd},
        {{"Shift_L", "End"}, moves}, // selects text
        {{"F3"}, moves},
        {{"Control_L", "f"}, moves},
        {{"Control_L", "Next"}, moves},
        {{"Alt_L", "2"}, moves},
        {{"Control_L", "Alt_L", "F9"}, nothing}, // such as the one that opens another workspace
    };
    for (const auto& [keys, effect] : cases) {
        SCOPED_TRACE(keys.back());
        // Taken anew for each case, so that the effects of earlier keys lie before it.
        const auto before = std::chrono::steady_clock::now();
        press(keys);
        EXPECT_EQ(watcher.lastMoveIn(field.application()) > before, effect == moves || effect == movesToEnd);
        EXPECT_EQ(watcher.lastInputIn(field.application()) > before, effect == writes || effect == moves);
        // What happens in the field mustn't count for another window.
        EXPECT_LT(watcher.lastInputIn({.window = 1}), before);
    }
}

TEST(X11ActivityTest, KnowsWhereTheUserClicks)
{
    KeyWatcher& watcher = KeyWatcher::shared();
    const Field contacts;
    Field chat;
    // Keeps the two fields apart, so that neither covers the place where the other is clicked.
    chat.move(400, 400);
    const Application other{.window = 1};
    constexpr QPoint inside{5, 5};
    auto before = std::chrono::steady_clock::now();
    // Button 5 is the mouse wheel turned down, which X reports like a click.
    click(quint32(chat.winId()), inside, 5);
    EXPECT_LT(watcher.lastMoveAround(chat.application()), before) << "scrolling";
    // The chat was shown last and has the keyboard, so this click only brings the contacts back to
    // the front. It counts as a move there, but not as input.
    click(quint32(contacts.winId()), inside);
    EXPECT_LT(watcher.lastInputIn(contacts.application()), before) << "the user returns from another window";
    EXPECT_LT(watcher.lastMoveIn(chat.application()), before);
    EXPECT_GT(watcher.lastMoveIn(contacts.application()), before);
    EXPECT_GT(watcher.lastMoveAround(chat.application()), before) << "it may have opened another conversation there";
    EXPECT_LT(watcher.lastMoveAround(other), before) << "people may work in other programs";
    // The next click counts as input only if the field already has the keyboard.
    ASSERT_TRUE(waitUntil([&] { return contacts.hasFocus(); }));
    click(quint32(contacts.winId()), inside);
    EXPECT_GT(watcher.lastInputIn(contacts.application()), before) << "they may have clicked in the middle of the text";
    // The same window and the same clicks, but asked about as a terminal: the kind is considered
    // when the question is asked.
    Application terminal = contacts.application();
    terminal.kind = ApplicationKind::terminal;
    EXPECT_LT(watcher.lastInputIn(terminal), before) << "a click changes nothing on the command line";
    press({"Control_L", "u"});
    EXPECT_GT(watcher.lastInputIn(terminal), before) << "it's empty";
    // The earlier clicks would pass as new ones if the time weren't taken again.
    before = std::chrono::steady_clock::now();
    click(quint32(chat.winId()), {50, -5}); // its title bar
    EXPECT_LT(watcher.lastMoveAround(chat.application()), before);
    before = std::chrono::steady_clock::now();
    click(0, {5, 900}); // the desktop
    EXPECT_LT(watcher.lastMoveIn(chat.application()), before);
    EXPECT_LT(watcher.lastMoveAround(other), before);
    X11Connection program;
    const quint32 notification = xcb_generate_id(program.get());
    // The window manager ignores a window with override-redirect, so this click hits neither the
    // desktop nor an application's window. Unlike the click on the desktop, it has to count for
    // every other window, even for one that the user hasn't touched.
    constexpr quint32 isUnmanaged = 1;
    xcb_create_window(program.get(), 0, notification, program.root(), 0, 850, 100, 100, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                      XCB_COPY_FROM_PARENT, XCB_CW_OVERRIDE_REDIRECT, &isUnmanaged);
    xcb_map_window(program.get(), notification);
    // The window has to be on the screen before xdotool, which has its own connection, clicks on
    // it.
    program.synchronize();
    click(notification, inside);
    EXPECT_GT(watcher.lastMoveAround(other), before) << "it may have opened another conversation";
}

TEST(X11ActivityTest, KnowsWhatIsBeforeTheCursor)
{
    KeyWatcher& watcher = KeyWatcher::shared();
    Field field;
    const auto isAfterWord = [&] { return watcher.textBefore(field.application()).needsSpace(); };
    // The cases build on each other, as all keys go to the same field. The first quotation mark
    // follows a space and opens a quotation, so no space is needed after it. The second follows a
    // letter and closes it, so one is. A period still needs a space, but ends the sentence.
    const struct
    {
        Keys keys;
        bool needsSpace;
        bool isWithinSentence = false;
    } cases[] = {
        {{"a"}, true, true},
        {{"space"}, false, true},
        {{"Shift_L", "apostrophe"}, false}, // begins a quotation
        {{"a"}, true, true},
        {{"Shift_L", "apostrophe"}, true},
        {{"Shift_L", "9"}, false}, // (
        {{"comma"}, true, true},
        {{"period"}, true},
        {{"Control_L", "s"}, true},
        {{"Left"}, false},
        {{"1"}, true, true},
        {{"Return"}, false},
        {{"e"}, true, true},
        {{"BackSpace"}, false},
        {{"End"}, true}, // after correcting a word
    };
    for (const auto& [keys, needsSpace, isWithinSentence] : cases) {
        press(keys);
        EXPECT_EQ(isAfterWord(), needsSpace) << keys.back();
        EXPECT_EQ(watcher.textBefore(field.application()).isWithinSentence(), isWithinSentence) << keys.back();
    }
    Application terminal = field.application();
    terminal.kind = ApplicationKind::terminal;
    EXPECT_FALSE(watcher.textBefore(terminal).needsSpace()) << "the letter may be a command";

    ASSERT_TRUE(await(Pasteboard::shared().setText(u"One."_s)));
    EXPECT_TRUE(await(Pasteboard::shared().pasteInto(field.application())));
    // The text ended in "One." and now ends in "One", so a space is still needed, but the sentence
    // is open again.
    press({"BackSpace"});
    EXPECT_TRUE(isAfterWord() && watcher.textBefore(field.application()).isWithinSentence()) << "without the period";
    // The end of the pasted text decides: "two" is a word that needs a space, and after the line
    // break in "two\n" none is needed.
    for (const auto& [text, isExpected] : {std::pair(u"two"_s, true), {u"two\n"_s, false}}) {
        ASSERT_TRUE(await(Pasteboard::shared().setText(text)));
        EXPECT_TRUE(await(Pasteboard::shared().pasteInto(field.application())));
        EXPECT_EQ(isAfterWord(), isExpected);
    }
    press({"Control_L", "z"});
    EXPECT_TRUE(isAfterWord()) << "the user undid the line break";
    // The line break makes the answer false first, so that it can only become true through the
    // paste that follows.
    press({"Return"});
    ASSERT_TRUE(await(Pasteboard::shared().setText(u"three"_s)));
    // Here the keys paste, not pasteInto(), so the watcher isn't handed the text. The answer may
    // come late and is awaited.
    press({"Control_L", "v"});
    EXPECT_TRUE(waitUntil(isAfterWord)) << "the clipboard tells what the user has pasted";

    // After a click, the cursor may be anywhere in the text, so nothing is assumed about what's
    // before it. For Writer, the same click leaves the earlier knowledge in place.
    click(quint32(field.winId()), {5, 5});
    EXPECT_FALSE(isAfterWord());
    Application writer = applicationOfClass(u"libreoffice-writer"_s);
    writer.window = quint32(field.winId());
    EXPECT_TRUE(watcher.textBefore(writer).needsSpace())
        << "the click may have been on the button that saves the letter";
    // Unlike the click, this key surely moves the cursor, so it counts in Writer too.
    press({"Home"});
    EXPECT_FALSE(watcher.textBefore(writer).needsSpace());
}

TEST(X11ActivityTest, ForgetsClosedWindows)
{
    auto field = std::make_unique<Field>();
    // Outlives the field, to ask about its window ID after the window is gone.
    const Application closed = field->application();
    ASSERT_TRUE(await(Pasteboard::shared().setText(u"two"_s)));
    ASSERT_TRUE(await(Pasteboard::shared().pasteInto(closed)));
    EXPECT_TRUE(KeyWatcher::shared().textBefore(closed).needsSpace());
    field.reset();
    // The paste left traces in two places, the watcher's text and the keyboard's selections, and
    // both have to go. The news of the closed window comes from the X server, so it's awaited.
    EXPECT_TRUE(waitUntil([&] {
        return !KeyWatcher::shared().textBefore(closed).needsSpace() &&
               !X11Keyboard::shared().selections().hasOnlyCaretIn(closed.window);
    })) << "its ID may be used again";
}
