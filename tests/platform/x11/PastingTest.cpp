/*
 * Drives a real X11 session and checks how the shared Pasteboard, KeyWatcher, Workspace and
 * X11Keyboard respond to it. A typical test puts a small Qt widget or an external program such as
 * xterm in front, sends input through Fingers or xdotool, starts a copy or paste, and compares the
 * text or the clipboard's change count. Input and clipboard traffic arrive asynchronously, so
 * results are polled with waitUntil, and staysSo checks for a while that nothing happens. The
 * clipboard, the primary selection and the keyboard layout outlive a test, so tests that change
 * the layout set it back to us, and started programs are killed and waited for.
 */
#include "platform/KeyWatcher.h"
#include "platform/KnownApplications.h"
#include "platform/linux/x11/X11Connection.h"
#include "platform/linux/x11/X11Keyboard.h"
#include "platform/Pasteboard.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"

#include <gtest/gtest.h>
#include <QClipboard>
#include <QDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QProcess>
#include <QRegularExpression>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QTextBlock>
#include <QTextDocumentFragment>
#include <signal.h>

using namespace Qt::StringLiterals;

namespace {
/// Shows the window and waits until it has the keyboard.
void openInFront(QWidget& window)
{
    window.show();
    window.setFocus();
    // The window manager and Qt learn of the new focus separately, so both have to agree. With
    // just one of them, the first keys or the first question about the frontmost application could
    // come too early.
    EXPECT_TRUE(waitUntil([&] {
        const auto frontmost = Workspace::shared().frontmostApplication();
        return frontmost && frontmost->window == window.winId() && window.hasFocus();
    }));
}

/// A field that has the keyboard.
class Field : public QLineEdit
{
public:
    explicit Field(const QString& text) : QLineEdit(text)
    {
        setWindowTitle(text);
        // Waiting in the constructor lets a test ask for the frontmost application right after it
        // has declared a field. A subclass's overrides aren't in effect yet while this runs.
        openInFront(*this);
    }
};

/// If nothing is selected, it copies everything, like some web editors that copy the whole line.
class EagerField : public Field
{
public:
    using Field::Field;

protected:
    // Makes the clipboard change even though nothing is selected, so a changed clipboard alone
    // doesn't prove a selection. With a selection, Copy goes to the base class and copies just
    // that.
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->matches(QKeySequence::Copy) && !hasSelectedText())
            QGuiApplication::clipboard()->setText(text());
        else
            Field::keyPressEvent(event);
    }
};

/// If nothing is selected, it copies the caret's line, like KDE's.
class CodeEditor : public QPlainTextEdit
{
public:
    explicit CodeEditor(const QString& text) : QPlainTextEdit(text) { openInFront(*this); }

    /// Brings the window to the front.
    Application activate()
    {
        // Just the kind and the window are filled in. A test that needs the program to be
        // recognized has to add an identifier or a process ID itself.
        const Application editor{.kind = ApplicationKind::editor, .window = quint32(winId())};
        EXPECT_TRUE(await(Workspace::shared().activate(editor)));
        // Activation is confirmed by the workspace, but keys reach the text only once Qt has given
        // the widget the focus.
        EXPECT_TRUE(waitUntil([this] { return hasFocus(); }));
        return editor;
    }

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        if (event->matches(QKeySequence::Copy) && !textCursor().hasSelection())
            copyLine();
        else if (event->matches(QKeySequence::SelectStartOfLine)) // as in many code editors
            selectToFirstLetterOrMargin();
        else
            QPlainTextEdit::keyPressEvent(event);
    }

private:
    // A block's text has no line break, so it's added here: with the caret in the first line of
    // "one\ntwo", this copies "one\n", the same text as selecting that line with Shift+Down.
    void copyLine() { QGuiApplication::clipboard()->setText(textCursor().block().text() + u'\n'); }

    // Toggles between the first letter and the margin while the anchor stays put. With the caret
    // at the end of "    x = 1", the first call selects "x = 1" and the second extends that to the
    // whole line. At the end of a line of four spaces, the first call selects the spaces, and a
    // second one would go back to the end and select nothing.
    void selectToFirstLetterOrMargin()
    {
        // The alternative $ matches at the end of a line without letters, so indexOf doesn't
        // return -1: four spaces give 4, and an empty line gives 0.
        static const QRegularExpression letter(uR"(\S|$)"_s);
        QTextCursor caret = textCursor();
        const int first = caret.block().position() + int(caret.block().text().indexOf(letter));
        caret.setPosition(caret.position() == first ? caret.block().position() : first, QTextCursor::KeepAnchor);
        setTextCursor(caret);
        // Other programs learn of a selection through the primary selection, so it's offered there
        // too. On an empty line nothing gets selected, and the primary selection keeps its former
        // content.
        if (caret.hasSelection())
            QGuiApplication::clipboard()->setText(caret.selection().toPlainText(), QClipboard::Selection);
    }
};

/// KDE's editor reports its selection only when Shift is released, and doesn't report what undoing has selected.
class KdeEditor : public Field
{
public:
    using Field::Field;

    // Positions in the text, from 0 to its length, with the caret on either side of the anchor.
    // Tests set them directly, which reports nothing, just as after an undo.
    int anchor = 0;
    int caret = 0;
    // Counts arrow keys, including those that can't move the caret because it's at an end of the
    // text.
    int steps = 0;

protected:
    void keyPressEvent(QKeyEvent* event) override
    {
        // Ignoring the other keys keeps the text as it is when a test types or undoes something.
        // It also ignores Copy, so the selected text can be found only through the primary
        // selection.
        if (event->key() != Qt::Key_Left && event->key() != Qt::Key_Right)
            return;
        ++steps;
        m_hasStepped = true;
        // A step beyond an end is lost, so two opposite steps don't necessarily cancel out. In
        // "one two", Right and then Left from 7 end at 6, and Left and then Right from 0 end at 1.
        caret = std::clamp(caret + (event->key() == Qt::Key_Left ? -1 : 1), 0, int(text().size()));
    }
    void keyReleaseEvent(QKeyEvent* event) override
    {
        // The exchange comes before the comparison, so releasing Shift resets the flag even if
        // nothing is selected. Releasing it without an arrow key before reports nothing. For a
        // backward selection from 3 to 0, the lower end is the start: mid(0, 3) gives "one".
        if (event->key() == Qt::Key_Shift && std::exchange(m_hasStepped, false) && anchor != caret)
            QGuiApplication::clipboard()->setText(text().mid(std::min(anchor, caret), std::abs(anchor - caret)),
                                                  QClipboard::Selection);
    }
    // The base class would move its own cursor or select a word on a click, which has nothing to
    // do with the anchor and caret kept here.
    void mousePressEvent(QMouseEvent*) override {}
    void mouseDoubleClickEvent(QMouseEvent*) override {}

private:
    bool m_hasStepped = false; ///< since Shift was last released
};

void useMouse(const QStringList& actions)
{
    // Returns once xdotool has exited. By then the input is sent but not necessarily handled, so
    // callers still have to wait for its effect.
    QProcess::execute(u"xdotool"_s, actions);
}

/// Waits until Quorin has noticed the click.
void pressMouse(const QStringList& actions, const Application& target)
{
    // Has to be taken before the click is sent. Taken afterwards, it could be later than the
    // click, and the wait would fail.
    const auto before = std::chrono::steady_clock::now();
    useMouse(actions);
    EXPECT_TRUE(waitUntil([&] { return Pasteboard::shared().lastTouched(target, false) > before; }));
}

/// Counts how often a Ctrl key is released.
class WatchfulField : public Field
{
public:
    using Field::Field;

    int controlReleases = 0;

protected:
    // The comparison adds 1 for a Ctrl key and 0 for any other key.
    void keyReleaseEvent(QKeyEvent* event) override { controlReleases += event->key() == Qt::Key_Control; }
};
} // namespace

// The user keeps the hold key and Shift pressed all the time, so copying and pasting have to work
// despite these modifiers, and neither may change what the watcher reports about the user's keys.
TEST(PastingTest, CopiesAndPastesWhileAChordIsHeld)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    KeyWatcher& watcher = KeyWatcher::shared();
    ASSERT_TRUE(watcher.setHoldKey(u"Control_R"_s));
    HeldKeys held;
    // The watcher is shared and outlives the test. Tying the connections to this object ends them
    // with it, so later signals don't reach local variables that are gone.
    const QObject scope;
    QObject::connect(&watcher, &KeyWatcher::changed, &scope, [&](HeldKeys keys) { held = keys; });
    int otherPresses = 0;
    QObject::connect(&watcher, &KeyWatcher::otherPressed, &scope, [&] { ++otherPresses; });

    Field field(u"some text"_s);
    Fingers fingers;
    fingers.press({"Control_R", "Shift_L"});
    const HeldKeys chord{.hold = true, .shift = true};
    ASSERT_TRUE(waitUntil([&] { return held == chord; }));

    const auto lastTyped = watcher.lastTyped();
    const Application target = Workspace::shared().frontmostApplication().value();
    EXPECT_EQ(Workspace::shared().windowTitle(target), u"some text"_s);

    // Nothing is selected
    const int before = pasteboard.changeCount();
    await(pasteboard.copyFrom(target));
    EXPECT_TRUE(staysSo([&] { return pasteboard.changeCount() == before; }, 300ms));

    field.selectAll();
    await(pasteboard.copyFrom(target));
    EXPECT_TRUE(waitUntil([&] { return pasteboard.changeCount() > before; }));
    EXPECT_EQ(await(pasteboard.copiedText()).text, u"some text"_s);
    // The field did the copying in response to a key, so it isn't Pasteboard's own change,
    // although the field belongs to the same process. Text set through setText is.
    EXPECT_FALSE(pasteboard.isOwnChange());

    // The check mark doesn't exist in Latin-1, so text that is sent in the wrong encoding wouldn't
    // arrive intact.
    EXPECT_TRUE(await(pasteboard.setText(u"änderung ✓"_s)));
    EXPECT_TRUE(pasteboard.isOwnChange());
    EXPECT_TRUE(await(pasteboard.pasteInto(target)));
    EXPECT_TRUE(waitUntil([&] { return field.text() == u"änderung ✓"_s; })) << field.text().toStdString();
    EXPECT_EQ(held, chord);
    EXPECT_EQ(otherPresses, 0) << "Quorin's own keys shouldn't count as the user's";
    EXPECT_EQ(watcher.lastTyped(), lastTyped);

    // Real input, unlike the keys sent for copying and pasting, does count: one for the arrow key
    // and one for the mouse button make 2.
    fingers.tap("Left");
    QProcess::execute(u"xdotool"_s, {u"click"_s, u"9"_s});
    EXPECT_TRUE(waitUntil([&] { return otherPresses == 2; }));
    const auto lastMove = watcher.lastTyped();
    EXPECT_GT(lastMove, lastTyped);

    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return held == HeldKeys{}; }));
    fingers.press({"Control_L", "s"});
    fingers.release();
    EXPECT_EQ(watcher.lastTyped(), lastMove) << "saving changes no text";
}

// Pasting needs Ctrl, which the user is already holding. If the paste released it, the field would
// see Ctrl as up while the user's finger is still on it.
TEST(PastingTest, KeepsTheUsersCtrlKeyPressed)
{
    WatchfulField field(u"some text"_s);
    const Application target = Workspace::shared().frontmostApplication().value();
    field.selectAll();
    Fingers fingers;
    fingers.press({"Control_L"});
    EXPECT_TRUE(await(Pasteboard::shared().setText(u"new"_s)));
    EXPECT_TRUE(await(Pasteboard::shared().pasteInto(target)));
    EXPECT_TRUE(waitUntil([&] { return field.text() == u"new"_s; }));
    EXPECT_EQ(field.controlReleases, 0) << "the next key would be a letter";
    // With Ctrl still down, this selects the pasted text. Otherwise it would type an a after it,
    // and nothing would be selected.
    fingers.press({"a"});
    EXPECT_TRUE(waitUntil([&] { return field.selectedText() == u"new"_s; }));
    fingers.release();
    // The user's own release has to get through, which also shows that the counter works.
    EXPECT_TRUE(waitUntil([&] { return field.controlReleases == 1; }));
}

TEST(PastingTest, WaitsForADialogOnlyInItsWindow)
{
    KeyWatcher& watcher = KeyWatcher::shared();
    Field field(u"text"_s);
    const quint32 window = Workspace::shared().frontmostApplication().value().window;
    {
        // The inner block ends the dialog's life, which closes it, so the wait after the block
        // sees the keyboard returned to the field's window.
        QDialog dialog(&field);
        dialog.open();
        EXPECT_TRUE(waitUntil([&] { return watcher.isKeyboardTaken(window); }));
        EXPECT_FALSE(watcher.isKeyboardTaken(dialog.winId())); // the text may be for the dialog itself
    }
    EXPECT_TRUE(waitUntil([&] { return !watcher.isKeyboardTaken(window); }));
}

// A second connection plays the browser and reads the clipboard a given number of times during a
// paste. A single read leaves the paste uncertain for Chromium, while two reads settle it, and for
// Slack one is enough. The paste itself counts as successful in all three cases.
TEST(PastingTest, WaitsForChromiumToReadTwice)
{
    X11Connection browser;
    const xcb_window_t window = xcb_generate_id(browser.get());
    // The window is never shown. It just has to exist as the requestor of the clipboard, so that
    // the reads can be attributed to the paste's target.
    xcb_create_window(browser.get(), 0, window, browser.root(), 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY,
                      XCB_COPY_FROM_PARENT, 0, nullptr);
    Pasteboard& pasteboard = Pasteboard::shared();
    for (const auto& [program, times, isUncertain] :
         {std::tuple(u"Chromium"_s, 1, true), {u"Chromium"_s, 2, false}, {u"Slack"_s, 1, false}}) {
        ASSERT_TRUE(await(pasteboard.setText(u"text"_s)));
        // The task is kept instead of awaited, because the reads it waits for are sent only
        // afterwards.
        Task<bool> pasted = pasteboard.pasteInto({.nativeIdentifier = program, .window = window});
        for (int time = 0; time < times; ++time)
            xcb_convert_selection(browser.get(), window, browser.atom("CLIPBOARD"), browser.atom("UTF8_STRING"),
                                  browser.atom("CHROME_SELECTION"), XCB_CURRENT_TIME);
        // XCB buffers requests. Without flushing, the reads might not reach the server while the
        // paste is waiting for them.
        xcb_flush(browser.get());
        EXPECT_TRUE(await(std::move(pasted)));
        EXPECT_EQ(pasteboard.isPasteUncertain(), isUncertain) << times;
    }
}

// A plain field poses as Calc by its identifier. In the second round it opens a dialog as soon as
// its text changes, as a program would that asks before it overwrites something. Both pastes
// succeed, so only isPasteUncertain tells them apart.
TEST(PastingTest, DetectsWhenCalcAsksBeforePasting)
{
    Field sheet(u"sheet"_s);
    QDialog question(&sheet);
    Application calc = Workspace::shared().frontmostApplication().value();
    calc.nativeIdentifier = u"libreoffice-calc"_s;
    Pasteboard& pasteboard = Pasteboard::shared();
    for (const bool isAsking : {false, true}) {
        // Connected only in the second round, so the first paste meets no dialog. The second one
        // appends to the text again, "sheetlate" becoming "sheetlatelate", so textChanged is sure
        // to be emitted.
        if (isAsking)
            QObject::connect(&sheet, &QLineEdit::textChanged, &question, &QDialog::show);
        ASSERT_TRUE(await(pasteboard.setText(u"late"_s)));
        EXPECT_TRUE(await(pasteboard.pasteInto(calc)));
        EXPECT_EQ(pasteboard.isPasteUncertain(), isAsking);
    }
}

TEST(PastingTest, IgnoresItsOwnClipboardReads)
{
    QProcess terminal;
    // Shift+Insert in xterm normally pastes the primary selection. With this resource it reads the
    // clipboard, which is what the test has to observe.
    terminal.start(u"xterm"_s, {u"-xrm"_s, u"XTerm*selectToClipboard: true"_s});
    ASSERT_TRUE(waitUntil([] {
        const auto front = Workspace::shared().frontmostApplication();
        return front && front->kind == ApplicationKind::terminal;
    }));
    Pasteboard& pasteboard = Pasteboard::shared();
    // Collects every report, and the checks use contains, so it doesn't matter if the terminal
    // reads the same text more than once.
    QStringList read;
    QObject owner;
    QObject::connect(&pasteboard, &Pasteboard::readByActiveWindow, &owner,
                     [&read](const QString& text) { read << text; });
    ASSERT_TRUE(await(pasteboard.copyForUser(Pasteboard::ofText(u"text"_s))));
    await(sleepFor(600ms)); // until then it's a new copy, which some programs read right away

    EXPECT_EQ(await(pasteboard.copiedText()).text, u"text"_s);
    EXPECT_TRUE(staysSo([&] { return read.isEmpty(); }, 200ms));
    useMouse({u"key"_s, u"shift+Insert"_s});
    EXPECT_TRUE(waitUntil([&] { return read.contains(u"text"_s); }));

    ASSERT_TRUE(await(pasteboard.copyForUser(Pasteboard::ofText(u"new text"_s))));
    // Unlike after the first copy, there's no pause, so this read comes while the copy is still
    // new and has to be reported all the same.
    useMouse({u"key"_s, u"shift+Insert"_s});
    EXPECT_TRUE(waitUntil([&] { return read.contains(u"new text"_s); })) << "the user has pasted it right away";
    terminal.kill();
    terminal.waitForFinished();
}

TEST(PastingTest, CopiesFromEditorsOnlyWhileTextIsSelected)
{
    Field field(u"x = 1"_s);
    Application editor = Workspace::shared().frontmostApplication().value();
    editor.kind = ApplicationKind::editor;
    Pasteboard& pasteboard = Pasteboard::shared();
    // Compares the counts right after the copy is done, without waiting for a late change. Where
    // the state may need time to settle, the whole attempt is repeated with waitUntil.
    const auto copies = [&] {
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(editor));
        return pasteboard.changeCount() > before;
    };

    Fingers fingers;
    // Shift+Home selects the whole text only because the caret is at its end, both at the start
    // and after a paste.
    const auto mark = [&] {
        fingers.press({"Shift_L"});
        fingers.tap("Home");
        fingers.release();
        return waitUntil([&] { return field.hasSelectedText(); });
    };
    ASSERT_TRUE(mark());
    // These keys neither type nor move the caret, so the selection must still be known after them.
    for (const char* key : {"XF86AudioMute", "F11"})
        fingers.tap(key);
    // The bar covers the whole field, so the press at (5, 5) and the drag land on it and not on
    // the text. A click into the text itself would clear the selection.
    QScrollBar bar(&field);
    bar.resize(field.size());
    bar.show();
    const QPoint place = field.mapToGlobal(QPoint(5, 5));
    pressMouse({u"mousemove"_s, QString::number(place.x()), QString::number(place.y()), u"mousedown"_s, u"1"_s},
               editor);
    useMouse({u"mousemove_relative"_s, u"50"_s, u"0"_s, u"mouseup"_s, u"1"_s});
    bar.hide();
    EXPECT_TRUE(waitUntil(copies)) << "scrolling doesn't clear the selection";
    EXPECT_EQ(await(pasteboard.copiedText()).text, u"x = 1"_s);

    ASSERT_TRUE(await(pasteboard.setText(u"y = 2"_s)));
    EXPECT_TRUE(await(pasteboard.pasteInto(editor)));
    EXPECT_FALSE(copies()) << "replaced text still counts as selected";

    // The paste has replaced the selected text, so something must be selected again before End can
    // clear it. The primary selection can still offer the old text afterwards, so its content
    // alone doesn't show that anything is selected.
    ASSERT_TRUE(mark());
    fingers.tap("End");
    ASSERT_TRUE(waitUntil([&] { return !field.hasSelectedText(); }));
    EXPECT_FALSE(copies()) << "an old selection still counts";
}

TEST(PastingTest, FindsTextThatIsSelectedLetterByLetterInTk)
{
    const QTemporaryDir folder;
    QFile library(folder.filePath(u"libtk8.6.so"_s));
    // Mapping the file puts its name into this process's memory map, as if the process had loaded
    // Tk. An empty file can't be mapped, hence the one byte. The mapping lasts as long as the
    // QFile, which therefore has to outlive the copy.
    ASSERT_TRUE(library.open(QFile::ReadWrite) && library.resize(1) && library.map(0, 1));
    Field field(u"x = 1"_s);
    Application editor = Workspace::shared().frontmostApplication().value();
    editor.kind = ApplicationKind::editor;
    field.selectAll();
    QGuiApplication::clipboard()->setText(field.text(), QClipboard::Selection);
    Fingers().tap("Up"); // would end the selection in other programs, which report it again if it doesn't
    await(Pasteboard::shared().copyFrom(editor));
    EXPECT_EQ(await(Pasteboard::shared().copiedSelection(editor)).text, field.text());
}

TEST(PastingTest, FindsTextThatKateSelectsAfterAnUndo)
{
    const QTemporaryDir folder;
    QFile library(folder.filePath(u"libKF5TextEditor.so.5"_s));
    // As with Tk, the mapped file makes the field's process look like one that uses KDE's editor
    // component.
    ASSERT_TRUE(library.open(QFile::ReadWrite) && library.resize(1) && library.map(0, 1));
    KdeEditor field(u"one two"_s);
    Application editor = Workspace::shared().frontmostApplication().value();
    editor.kind = ApplicationKind::editor;
    Pasteboard& pasteboard = Pasteboard::shared();
    // Returns the selected text, or a null string if nothing was copied. Qt treats null and empty
    // strings as equal, so the result can be compared with an empty mid(). The chord is held so
    // that looking for the selection has to work with the user's Ctrl and Shift pressed.
    const auto copySelection = [&] {
        Fingers chord;
        chord.press({"Control_R", "Shift_L"});
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(editor));
        return pasteboard.changeCount() > before ? await(pasteboard.copiedSelection(editor)).text : QString();
    };
    // Stands for an Undo button. The pointer is moved separately, so pressMouse deals only with
    // the click.
    const auto clickUndo = [&] {
        const QPoint place = field.mapToGlobal(QPoint(5, 5));
        useMouse({u"mousemove"_s, QString::number(place.x()), QString::number(place.y())});
        pressMouse({u"click"_s, u"1"_s}, editor);
    };
    const std::function<void()> waysToUndo[] = {
        [] { Fingers().press({"Control_L", "z"}); },
        clickUndo,
    };
    for (const auto& undo : waysToUndo) {
        // In "one two", these are "two" selected forward up to the end, "one" selected backward up
        // to the start, and no selection in the middle and at the start. The pairs at an end
        // matter because the caret can't step further there.
        for (const auto& [anchor, caret] : {std::pair(4, 7), {3, 0}, {5, 5}, {0, 0}}) {
            // Comes first, as a hint that something may have been selected unnoticed. The field
            // itself ignores it, and the selection is then set by hand.
            undo();
            field.anchor = anchor;
            field.caret = caret;
            EXPECT_EQ(copySelection(), field.text().mid(std::min(anchor, caret), std::abs(anchor - caret)));
            // Finding the text mustn't alter the selection, so any steps of the caret have to be
            // taken back, including at both ends of the text.
            EXPECT_EQ(std::pair(field.anchor, field.caret), std::pair(anchor, caret));
        }
        // After typing, nothing can be selected, so there's no reason to look for it with arrow
        // keys. The counter is reset afterwards to cover just the copy.
        Fingers().tap("a");
        field.steps = 0;
        EXPECT_EQ(copySelection(), QString());
        EXPECT_EQ(field.steps, 0) << "nothing can be selected, and the keys would reach a terminal in the same window";
    }
}

TEST(PastingTest, FindsTheIndentationAndKeepsTheCaret)
{
    const QTemporaryDir folder;
    CodeEditor window(u"class A:\n    \n\n    x = 1"_s);
    Application editor = window.activate();
    EXPECT_EQ(await(Pasteboard::shared().currentLine(editor, {})), QString()) << "not known to be safe";
    editor.bundleIdentifier = u"org.geany.Geany"_s;
    // Reads each line from its end and then a line with a selection. The caret has to return to
    // its place each time, because reading a line means selecting it for a moment.
    const auto check = [&](const QStringList& lines) {
        window.moveCursor(QTextCursor::Start);
        for (const QString& line : lines) {
            window.moveCursor(QTextCursor::EndOfBlock);
            const QTextCursor caret = window.textCursor();
            EXPECT_EQ(await(Pasteboard::shared().currentLine(editor, {})).value().toStdString(), line.toStdString());
            // Comparing two text cursors considers only their positions, not their anchors, so a
            // leftover selection has to be ruled out separately.
            EXPECT_TRUE(waitUntil([&] { return window.textCursor() == caret && !window.textCursor().hasSelection(); }));
            // After the last line there's no next block, so the caret stays at the end of "    x =
            // 1", where the statement is selected next.
            window.moveCursor(QTextCursor::NextBlock);
        }
        const QString statement = u"x = 1"_s;
        QTextCursor selection = window.textCursor();
        // Selects backward from the end: the anchor stays at 24, and the caret goes back five
        // letters to 19, right behind the indentation.
        selection.setPosition(selection.position() - int(statement.size()), QTextCursor::KeepAnchor);
        window.setTextCursor(selection);
        EXPECT_TRUE(await(Pasteboard::shared().currentLine(editor, statement)).value().startsWith(u"    "_s));
        EXPECT_EQ(window.textCursor().selectedText(), statement);
        // No value at all differs from an empty string, which is the valid result for an empty
        // line.
        EXPECT_FALSE(await(Pasteboard::shared().currentLine(editor, u"y = 1"_s))) << "the user has selected other text";
    };
    // For the last line, the expected text starts at the first letter, which is as far as one
    // press reaches in this editor. The run below expects the indentation too.
    check({u"class A:"_s, u"    "_s, {}, u"x = 1"_s});
    QFile chromium(folder.filePath(u"icudtl.dat"_s));
    ASSERT_TRUE(chromium.open(QFile::ReadWrite) && chromium.resize(1) && chromium.map(0, 1));
    // The identifier is cleared and the process named instead, so the mapped file is what's left
    // to recognize the program by.
    editor.processId = getpid();
    editor.bundleIdentifier.clear();
    check({u"class A:"_s, u"    "_s, {}, u"    x = 1"_s});
}

TEST(PastingTest, KeepsWhatTheUserIsTypingInGnumeric)
{
    // Escape discards the text being typed here. If copying ended with Escape, the letter typed
    // afterwards would leave "s" instead of "Tens".
    class Cell : public Field
    {
    public:
        using Field::Field;

    protected:
        void keyPressEvent(QKeyEvent* event) override
        {
            if (event->matches(QKeySequence::Copy)) {
                // The clipboard takes ownership of the data. It offers no plain text, so the
                // result has to be recognized as cells by this format, even though it's a single
                // one.
                auto* const copy = new QMimeData;
                copy->setData(u"application/x-gnumeric"_s, R"(<gnm:ClipboardRange Cols="1" Rows="1"/>)");
                QGuiApplication::clipboard()->setMimeData(copy);
            } else if (event->key() == Qt::Key_Escape) {
                clear();
            } else {
                Field::keyPressEvent(event);
            }
        }
    };
    Cell cell(u"Ten"_s);
    const Application target = Workspace::shared().frontmostApplication().value();
    Pasteboard& pasteboard = Pasteboard::shared();
    const int before = pasteboard.changeCount();
    await(pasteboard.copyFrom(target));
    ASSERT_TRUE(waitUntil([&] { return pasteboard.changeCount() > before; }));
    EXPECT_EQ(await(pasteboard.copiedSelection(target)).kind, Selection::Kind::cells);
    Fingers().tap("s");
    EXPECT_TRUE(waitUntil([&] { return cell.text().endsWith(u's'); }));
    EXPECT_EQ(cell.text(), u"Tens"_s);
}

TEST(PastingTest, RemembersEachWindowsSelection)
{
    Pasteboard& pasteboard = Pasteboard::shared();
    CodeEditor notes(u"one\ntwo"_s);
    CodeEditor letter(u"three"_s);
    // An unchanged count means that nothing was handed over, reported as a null string. Activating
    // the window first is part of the check, because the selection has to survive switching
    // between windows.
    const auto selectedIn = [&](CodeEditor& editor) {
        const Application target = editor.activate();
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(target));
        return pasteboard.changeCount() > before ? await(pasteboard.copiedSelection(target)).text : QString();
    };
    Fingers fingers;
    const auto press = [&](CodeEditor& editor, std::initializer_list<const char*> keys) {
        editor.activate();
        fingers.press(keys);
        // In this test, a single key moves the caret and clears the selection, while two keys are
        // Shift and a movement that selects something.
        fingers.release();
        // The selection counts for the window that's active when it's reported.
        const bool selects = keys.size() > 1;
        EXPECT_TRUE(waitUntil([&] { return X11Keyboard::shared().selections().isShownIn(editor.winId()) == selects; }));
    };

    press(notes, {"Shift_L", "Down"}); // the whole line, like a triple click
    EXPECT_EQ(selectedIn(letter), QString()) << "this window only belongs to the same program";
    press(letter, {"Shift_L", "End"});
    EXPECT_EQ(selectedIn(notes), u"one\n"_s);
    EXPECT_EQ(selectedIn(letter), u"three"_s);

    QProcess other;
    // With -quiet, xclip stays in the foreground, so it can be killed later. It takes over the
    // primary selection with empty content, while the text in the letter window stays selected.
    other.start(u"xclip"_s, {u"-quiet"_s, u"-selection"_s, u"primary"_s, u"/dev/null"_s});
    ASSERT_TRUE(waitUntil([] { return !QGuiApplication::clipboard()->ownsSelection(); }));
    EXPECT_EQ(selectedIn(letter), u"three"_s);
    press(letter, {"End"});
    EXPECT_EQ(selectedIn(letter), QString());
    // Copy now yields the line "one\n", exactly the text that was selected here before, so
    // comparing texts couldn't reveal that the selection is gone.
    notes.moveCursor(QTextCursor::Start); // as if it had loaded a newer file
    EXPECT_EQ(selectedIn(notes), QString()) << "this editor copies the current line";
    other.kill();
    other.waitForFinished();
}

TEST(PastingTest, DoesNotReadPasswordFields)
{
    Field field(u"a password"_s);
    field.setEchoMode(QLineEdit::Password);
    field.selectAll();
    QGuiApplication::clipboard()->setText(u"a password"_s, QClipboard::Selection); // like Chromium
    Application target = Workspace::shared().frontmostApplication().value();
    // The primary selection offers the password in both rounds, so it mustn't be handed over even
    // if the target passes for an editor.
    for (const ApplicationKind kind : {ApplicationKind::other, ApplicationKind::editor}) {
        target.kind = kind;
        const int before = Pasteboard::shared().changeCount();
        await(Pasteboard::shared().copyFrom(target));
        EXPECT_TRUE(staysSo([&] { return Pasteboard::shared().changeCount() == before; }, 300ms));
    }
}

TEST(PastingTest, NoticesASelectionThatIsReportedLate)
{
    Field field(u"one"_s);
    QProcess terminal;
    // The terminal just has to stay open and in front. It runs sleep, so nothing in it asks for
    // input.
    terminal.start(u"xterm"_s, {u"-e"_s, u"sleep"_s, u"600"_s});
    ASSERT_TRUE(waitUntil([] {
        const auto front = Workspace::shared().frontmostApplication();
        return front && front->kind == ApplicationKind::terminal;
    }));
    EXPECT_FALSE(X11Keyboard::shared().selections().isShownIn(field.winId()));
    // The terminal is in front by now, but the report comes from the field's program and has to
    // count for the field's window.
    QGuiApplication::clipboard()->setText(u"one"_s, QClipboard::Selection);
    EXPECT_TRUE(X11Keyboard::shared().selections().isShownIn(field.winId()));
    terminal.kill();
    terminal.waitForFinished();
    // The next test waits for its own terminal, and would take this one for it.
    EXPECT_TRUE(waitUntil([&] {
        const auto front = Workspace::shared().frontmostApplication();
        return front && front->window == field.winId();
    }));
}

TEST(PastingTest, KnowsWhenASelectionMayHaveChanged)
{
    QProcess terminal;
    terminal.start(u"xterm"_s, {u"-e"_s, u"sleep"_s, u"600"_s});
    // An empty Application stands in while no window is in front, so polling doesn't fail on a
    // missing value.
    const auto front = [] { return Workspace::shared().frontmostApplication().value_or(Application()); };
    ASSERT_TRUE(waitUntil([&] { return front().kind == ApplicationKind::terminal; }));
    const Application other = front();
    Field field(u"one"_s);
    const Application target = front();
    Pasteboard& pasteboard = Pasteboard::shared();

    // Taken once the field is in front, so that opening the windows doesn't count as touching
    // them.
    const auto before = std::chrono::steady_clock::now();
    Fingers fingers;
    fingers.press({"Control_L", "a"});
    fingers.release();
    ASSERT_TRUE(waitUntil([&] { return field.hasSelectedText(); }));
    EXPECT_GT(pasteboard.lastTouched(target, false), before);
    // Touching one window mustn't affect another, not even when changes of the primary selection
    // are included.
    EXPECT_LT(pasteboard.lastTouched(other, true), before);

    // Separates the keys above from the change below. That change has to show up when the second
    // argument is true, and the time without it has to stay before this point.
    const auto selectionTime = std::chrono::steady_clock::now();
    QProcess marking;
    marking.start(u"xclip"_s, {u"-quiet"_s, u"-selection"_s, u"primary"_s, u"/dev/null"_s});
    EXPECT_TRUE(waitUntil([&] { return pasteboard.lastTouched(target, true) > selectionTime; }))
        << "the text may not be selected anymore";
    EXPECT_LT(pasteboard.lastTouched(target, false), selectionTime);
    for (QProcess* process : {&terminal, &marking}) {
        process->kill();
        process->waitForFinished();
    }
}

TEST(PastingTest, TypingAndPastingClearTheSelection)
{
    EagerField field(u"one"_s);
    const Application target = Workspace::shared().frontmostApplication().value();
    Pasteboard& pasteboard = Pasteboard::shared();
    // This field copies something even without a selection, so waiting for a change is fine in
    // each case. What matters is that the copied text isn't taken for a selection.
    const auto copySelection = [&] {
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(target));
        EXPECT_TRUE(waitUntil([&] { return pasteboard.changeCount() > before; }));
        return await(pasteboard.copiedSelection(target)).text;
    };
    Fingers fingers;
    fingers.tap("x");
    EXPECT_EQ(copySelection(), QString());

    fingers.press({"Shift_L"});
    fingers.tap("Home");
    fingers.release();
    EXPECT_EQ(copySelection(), u"onex"_s);

    // The text is still selected here, so the paste replaces "onex" instead of adding to it, and
    // the selection is gone afterwards.
    ASSERT_TRUE(await(pasteboard.setText(u"two"_s)));
    EXPECT_TRUE(await(pasteboard.pasteInto(target)));
    EXPECT_TRUE(waitUntil([&] { return field.text() == u"two"_s; }));
    EXPECT_EQ(copySelection(), QString());
}

TEST(PastingTest, UsesTheActiveKeyboardLayoutAndSkipsVim)
{
    const QStringList thirdIsDvorak{u"-layout"_s,  u"us,de,us"_s, u"-variant"_s,
                                    u",,dvorak"_s, u"-option"_s,  u"grp:menu_toggle"_s};
    QProcess::execute(u"setxkbmap"_s, thirdIsDvorak);
    // Two switches lead from the first layout to the third, Dvorak. There, the key that types V in
    // the US layout types K, so a fixed key code would send the wrong shortcut.
    for (int switches = 0; switches < 2; ++switches)
        Fingers().tap("ISO_Next_Group");
    Field field(u"my own words "_s);
    const Application target = Workspace::shared().frontmostApplication().value();
    Pasteboard& pasteboard = Pasteboard::shared();
    ASSERT_TRUE(await(pasteboard.setText(u"and more"_s)));
    // The refusal has to leave the clipboard alone, because the next paste uses the same text.
    EXPECT_FALSE(await(pasteboard.pasteInto(applicationOfClass(u"Gvim"_s))));
    EXPECT_TRUE(await(pasteboard.pasteInto(target)));
    EXPECT_TRUE(waitUntil([&] { return field.text() == u"my own words and more"_s; })) << field.text().toStdString();
    // The empty option clears those set before, which setxkbmap would otherwise keep and add to.
    QProcess::execute(u"setxkbmap"_s, {u"-option"_s, QString(), u"us"_s});
}

TEST(PastingTest, UsesThePhysicalKeyboardsLayout)
{
    Fingers fingers;
    const auto setLayout = [&](const QStringList& layout) {
        // Changes just the keyboard that Fingers uses, so it can differ from the layout of other
        // keyboards.
        QProcess::execute(u"setxkbmap"_s, QStringList{u"-device"_s, QString::number(fingers.keyboard())} + layout);
        // The X server adopts the layout of the device that was used last. Tapping Shift makes
        // this one current without typing anything.
        fingers.tap("Shift_L");
    };
    setLayout({u"de"_s, u"neo"_s}); // in this layout, the V key types a W, and V is elsewhere
    Field field(u"my own words "_s);
    ASSERT_TRUE(await(Pasteboard::shared().setText(u"and more"_s)));
    EXPECT_TRUE(await(Pasteboard::shared().pasteInto(Workspace::shared().frontmostApplication().value())));
    EXPECT_TRUE(waitUntil([&] { return field.text() == u"my own words and more"_s; })) << field.text().toStdString();
    setLayout({u"us"_s});
}

TEST(PastingTest, DoesNotSwitchTheKeyboardLayout)
{
    // With this option, pressing both Ctrl keys together switches the layout. The user holds the
    // right one, so pressing the left one as well for a copy or paste would switch to German.
    QProcess::execute(u"setxkbmap"_s, {u"-option"_s, u"grp:ctrls_toggle"_s, u"us,de"_s});
    X11Connection server;
    const auto layout = [&] {
        // The X keyboard extension reports the active layout in bits 13 and 14 of the modifier
        // mask: 0x2000 shifted by 13 gives 1, the second layout. The expected 0 is the first one.
        return server.ask(xcb_query_pointer_reply, xcb_query_pointer(server.get(), server.root()))->mask >> 13;
    };
    Field field(u"z"_s);
    const Application target = Workspace::shared().frontmostApplication().value();
    Fingers fingers;
    fingers.press({"Control_R", "Shift_L"});
    await(Pasteboard::shared().copyFrom(target));
    ASSERT_TRUE(await(Pasteboard::shared().setText(u"y"_s)));
    EXPECT_TRUE(await(Pasteboard::shared().pasteInto(target)));
    EXPECT_TRUE(waitUntil([&] { return field.text() == u"zy"_s; })) << field.text().toStdString();
    EXPECT_EQ(layout(), 0);
    fingers.release();
    QProcess::execute(u"setxkbmap"_s, {u"-option"_s, QString(), u"us"_s});
}

TEST(PastingTest, RecognizesRemappedModifiers)
{
    // The keys are pressed by code because their names depend on the layout and options, which are
    // remapped here.
    constexpr quint8 altGr = 108;
    constexpr quint8 capsLock = 66;
    // This option turns Caps Lock into another Ctrl key, so pressing it has to be reported as
    // Ctrl.
    QProcess::execute(u"setxkbmap"_s, {u"-option"_s, u"ctrl:nocaps"_s, u"us,de"_s});
    KeyWatcher& watcher = KeyWatcher::shared();
    HeldKeys held;
    const QObject scope;
    QObject::connect(&watcher, &KeyWatcher::changed, &scope, [&](HeldKeys keys) { held = keys; });
    ASSERT_TRUE(watcher.setHoldKey(u"ISO_Level3_Shift"_s));
    const auto typed = watcher.lastTyped();
    Fingers fingers;
    fingers.press(altGr);
    EXPECT_TRUE(waitUntil([&] { return held == HeldKeys{.hold = true}; })) << "or it also counts as Alt";
    fingers.press(capsLock);
    EXPECT_TRUE(waitUntil([&] { return held == HeldKeys{.hold = true, .control = true}; }));
    // Pressing modifiers alone changes no text, whatever they are mapped to.
    EXPECT_EQ(watcher.lastTyped(), typed);
    fingers.release();
    QProcess::execute(u"setxkbmap"_s, {u"-option"_s, QString(), u"us"_s});
}

TEST(PastingTest, PastesIntoAndCopiesFromTerminals)
{
    QProcess terminal;
    terminal.start(u"xterm"_s,
                   {u"-e"_s, u"sh"_s, u"-c"_s, u"read line; printf '%s' \"$line\" >$HOME/typed; sleep 9"_s});
    std::optional<Application> target;
    ASSERT_TRUE(waitUntil([&] {
        target = Workspace::shared().frontmostApplication();
        return target && target->kind == ApplicationKind::terminal;
    }));

    Pasteboard& pasteboard = Pasteboard::shared();
    ASSERT_TRUE(await(pasteboard.setText(u"ls -la"_s)));
    EXPECT_TRUE(await(pasteboard.pasteInto(*target)));

    // A double click selects a word as soon as the terminal shows it.
    EXPECT_TRUE(waitUntil([&] {
        QProcess::execute(u"xdotool"_s, {u"mousemove"_s, u"--window"_s, QString::number(target->window), u"8"_s, u"8"_s,
                                         u"click"_s, u"--repeat"_s, u"2"_s, u"1"_s});
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(*target));
        return pasteboard.changeCount() > before;
    }));
    const QString selected = await(pasteboard.copiedSelection(*target)).text;
    EXPECT_TRUE(selected.startsWith(u"ls"_s));
    // The count has risen because the word was handed over, yet the clipboard still holds the
    // pasted text.
    EXPECT_EQ(await(pasteboard.copiedText()).text, u"ls -la"_s) << "clipboard managers would store a selected password";

    // The terminal still offers the word after it has stopped showing it.
    const auto isHandedOver = [&](const QString& input) {
        QProcess::execute(u"xdotool"_s, input.split(u' '));
        const int before = pasteboard.changeCount();
        await(pasteboard.copyFrom(*target));
        return pasteboard.changeCount() > before;
    };
    // Buttons 4 and 5 are the mouse wheel, up and down again, which leaves the word selected.
    EXPECT_TRUE(isHandedOver(u"click 4 click 5"_s)) << "scrolled";
    EXPECT_FALSE(isHandedOver(u"mousemove_relative 200 0 mousedown 1 mousemove_relative 60 0 mouseup 1"_s))
        << "dragged over nothing";
    for (const QString& input : {u"key alt+1"_s, u"key x"_s}) { // the first may switch to another tab
        // Puts the selected word on the clipboard, as a Copy command would, which makes the
        // selection count again. Each round needs this, since the input before it has ended the
        // selection. The pause that follows sends no input and just confirms the starting point.
        QGuiApplication::clipboard()->setText(selected);
        EXPECT_TRUE(isHandedOver(u"sleep 0"_s)) << "chose Copy in a menu";
        EXPECT_FALSE(isHandedOver(input)) << qPrintable(input);
    }
    terminal.kill();
    terminal.waitForFinished();
}

TEST(PastingTest, DoesNotPasteIntoPasswordPrompts)
{
    Field field(u"my own words "_s);
    const Application target = Workspace::shared().frontmostApplication().value();
    QProcess prompt;
    prompt.start(u"xterm"_s, {u"-class"_s, u"pinentry"_s});
    // The first of the shown applications is the topmost. If the list is still empty, value(0)
    // gives a default one, and the wait goes on.
    ASSERT_TRUE(
        waitUntil([] { return Workspace::shared().shownApplications().value(0).kind == ApplicationKind::passwords; }));
    X11Connection other;
    Pasteboard& pasteboard = Pasteboard::shared();
    ASSERT_TRUE(await(pasteboard.setText(u"and more"_s)));
    // Takes the keyboard as a password prompt may do. Keys sent during the grab would go to this
    // connection, where they are counted, so a refused paste has to leave the count at 0.
    const auto grab =
        other.ask(xcb_grab_keyboard_reply, xcb_grab_keyboard(other.get(), false, other.root(), XCB_CURRENT_TIME,
                                                             XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC));
    ASSERT_EQ(grab->status, XCB_GRAB_STATUS_SUCCESS);
    int keys = 0;
    QObject::connect(&other, &X11Connection::received, [&keys] { ++keys; });
    EXPECT_FALSE(await(pasteboard.pasteInto(target)));

    // The ID must be read while the prompt is still on top, because activating the target changes
    // the order.
    const quint32 window = Workspace::shared().shownApplications().value(0).window;
    ASSERT_TRUE(await(Workspace::shared().activate(target)));
    xcb_change_property(other.get(), XCB_PROP_MODE_REPLACE, window, XCB_ATOM_WM_TRANSIENT_FOR, XCB_ATOM_WINDOW, 32, 1,
                        &window);
    other.synchronize();
    EXPECT_FALSE(await(pasteboard.pasteInto(target))) << "a password prompt is above the target";
    EXPECT_TRUE(staysSo([&] { return keys == 0; }, 50ms));

    xcb_ungrab_keyboard(other.get(), XCB_CURRENT_TIME);
    // Waits for the server to process the release. The paste uses another connection and might
    // otherwise still find the keyboard grabbed.
    other.synchronize();
    ASSERT_TRUE(await(Workspace::shared().activate(target)));
    EXPECT_TRUE(await(pasteboard.pasteInto(target)));
    EXPECT_TRUE(waitUntil([&] { return field.text() == u"my own words and more"_s; }));
    prompt.kill();
    prompt.waitForFinished();
}

TEST(PastingTest, ConfirmsPastesOnlyByTheTargetWindow)
{
    std::optional<Application> front;
    // Looks for a terminal other than the given one, and 0 accepts any window. It overwrites front
    // on each call, which is why the target is copied from it.
    const auto hasTerminalInFront = [&front](quint32 other) {
        front = Workspace::shared().frontmostApplication();
        return front && front->kind == ApplicationKind::terminal && front->window != other;
    };
    QProcess terminal;
    terminal.start(u"xterm"_s, {});
    ASSERT_TRUE(waitUntil([&] { return hasTerminalInFront(0); }));
    const Application target = *front;
    // A stopped terminal keeps its window but can't read the clipboard, so a read during the paste
    // must come from somewhere else.
    kill(pid_t(terminal.processId()), SIGSTOP);
    Pasteboard& pasteboard = Pasteboard::shared();
    ASSERT_TRUE(await(pasteboard.setText(u"ls"_s)));
    // Not awaited yet, so that the read in the next line happens while the paste is waiting for
    // its confirmation. That read comes from another program than the target and mustn't confirm
    // it.
    Task<bool> pasted = pasteboard.pasteInto(target);
    EXPECT_EQ(await(pasteboard.copiedText()).text, u"ls"_s); // as a clipboard manager would
    EXPECT_FALSE(await(std::move(pasted)));

    QProcess helper; // the same program, but with its own connection
    helper.start(u"xterm"_s, {});
    ASSERT_TRUE(waitUntil([&] { return hasTerminalInFront(target.window); }));
    // The target is still stopped, so only the helper can read the clipboard. It's the same
    // program, and its read is accepted.
    EXPECT_TRUE(await(pasteboard.pasteInto(target)));
    Application withoutWindow = target;
    withoutWindow.window = XCB_NONE;
    EXPECT_TRUE(await(pasteboard.pasteInto(withoutWindow))) << "some window managers don't report the active window";
    for (QProcess* program : {&terminal, &helper}) {
        // This sends SIGKILL, which also ends a stopped process, so the first terminal needn't be
        // continued.
        program->kill();
        program->waitForFinished();
    }
}
