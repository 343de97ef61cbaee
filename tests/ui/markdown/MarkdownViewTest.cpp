/*
 * Sends mouse and key events to rendered Markdown and reads the outcome from a scripted desktop,
 * which records opened addresses, and a scripted pasteboard, which holds the last copy. Both are
 * shared by the whole suite, so a test has to copy something before it looks at the pasteboard, or
 * it sees the result of an earlier one.
 */
#include "ui/markdown/MarkdownView.h"

#include "support/Installed.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedPasteboard.h"
#include "ui/controls/CopyButton.h"
#include "ui/markdown/views/MarkdownText.h"
#include "ui/markdown/views/TextSelection.h"

#include <gtest/gtest.h>
#include <QMouseEvent>

using namespace Qt::StringLiterals;

namespace {

struct MarkdownViewTest : testing::Test
{
    static inline ScriptedDesktop* desktop = nullptr;
    static inline ScriptedPasteboard* pasteboard = nullptr;

    static void SetUpTestSuite()
    {
        desktop = install<Desktop, ScriptedDesktop>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
    }

    static QString copied() { return QString::fromUtf8(pasteboard->clipboard.value(u"text/plain"_s)); }

    // Delivers the event directly, without the window system. The buttons are those held down
    // after the event, so a press passes the left one and a release passes none.
    static void send(QWidget* view, QEvent::Type type, const QPointF& place, Qt::MouseButtons buttons,
                     Qt::KeyboardModifiers modifiers = Qt::NoModifier)
    {
        QMouseEvent event(type, place, view->mapToGlobal(place), Qt::LeftButton, buttons, modifiers);
        QCoreApplication::sendEvent(view, &event);
    }

    // Control is held for each key, so A selects everything and C copies.
    static void press(QWidget* view, Qt::Key key, const QString& text)
    {
        QKeyEvent event(QEvent::KeyPress, key, Qt::ControlModifier, text);
        QCoreApplication::sendEvent(view, &event);
    }
};

} // namespace

TEST_F(MarkdownViewTest, OpensClickedLinks)
{
    MarkdownView view(u"[documentation](https://example.org/a?b=c%20d)"_s);
    // The events below aim at fixed points, so the text has to be laid out at a known width first.
    view.resize(300, view.heightForWidth(300));
    view.show();
    auto* text = view.findChild<DocumentView*>();
    send(text, QEvent::MouseButtonPress, {20, 10}, Qt::LeftButton);
    send(text, QEvent::MouseButtonRelease, {20, 10}, Qt::NoButton);
    // Encoding the address a second time would turn %20 into %2520 and fail here.
    EXPECT_EQ(desktop->opened, QList<QUrl>{QUrl(u"https://example.org/a?b=c%20d"_s)});
}

TEST_F(MarkdownViewTest, CopiesEveryKindOfContent)
{
    // Far wider than the view, so it can't fit on one line, yet the copy must not contain a break
    // within it.
    const QString word(3000, u'x');
    MarkdownView view(u"Hi,\n\nsee  \nbelow\n\n---\n\n1. **one**\n2. more\n\n```\n  two\n```\n"
                      "|a|b|\n|-|-|\n|c|d<br>\"e\"|\n|f|g|\n\n"_s +
                      word);
    view.resize(300, view.heightForWidth(300));
    view.show();
    auto* text = view.findChild<DocumentView*>();
    press(text, Qt::Key_A, u"a"_s);
    press(text, Qt::Key_C, u"c"_s);
    // The rule leaves no trace, and the numbers of the list are copied along. Tabs separate the
    // cells, and the cell with a line break is quoted, with its own quotes doubled, so that a
    // spreadsheet takes it for one cell.
    EXPECT_EQ(copied(), u"Hi,\n\nsee\nbelow\n\n1. one\n2. more\n\n  two\n\n"
                        "a\tb\nc\t\"d\n\"\"e\"\"\"\nf\tg\n\n"_s +
                            word);
}

TEST_F(MarkdownViewTest, ExtendsSelectionsAcrossViews)
{
    MarkdownView view(u"one two\n\n```\nlet first_name;\n```\n\nthree"_s);
    view.resize(300, view.heightForWidth(300));
    view.show();
    // In the order of the document: the first paragraph, the code and the last paragraph.
    const auto texts = view.findChildren<DocumentView*>();
    send(texts[0], QEvent::MouseButtonPress, {0, 10}, Qt::LeftButton);
    send(texts[0], QEvent::MouseButtonRelease, {0, 10}, Qt::NoButton);
    // The click before set the start of the selection, and Shift extends it to the start of the
    // third view. Nothing of "three" is selected, so the copy ends with the code, without a
    // trailing gap.
    send(texts[2], QEvent::MouseButtonPress, {0, 10}, Qt::LeftButton, Qt::ShiftModifier);
    press(texts[2], Qt::Key_C, u"c"_s);
    EXPECT_EQ(copied(), u"one two\n\nlet first_name;"_s);

    // Replaces the selection across the views by a single word, which includes the underscore.
    send(texts[1], QEvent::MouseButtonDblClick, {60, 10}, Qt::LeftButton);
    press(texts[1], Qt::Key_C, u"c"_s);
    EXPECT_EQ(copied(), u"first_name"_s);
}

TEST_F(MarkdownViewTest, CopiesRightToLeftTablesInOrder)
{
    MarkdownView view(u"| |א|ב|\n|-|-|-|\n|ג|1|ד `f(x)`|"_s);
    view.resize(300, view.heightForWidth(300));
    view.show();
    auto* table = view.findChild<DocumentView*>();
    press(table, Qt::Key_A, u"a"_s);
    press(table, Qt::Key_C, u"c"_s);
    // Cells are copied in the order they were written, and the empty first one still gets its tab.
    EXPECT_EQ(copied(), u"\tא\tב\nג\t1\tד f(x)"_s);
}

TEST_F(MarkdownViewTest, CopiesTypedLinesUnchanged)
{
    QWidget page;
    // Declared after the page, its parent, so it is destroyed first and the page doesn't try to
    // delete it.
    MarkdownText text(u"Hi Tom,\r\nthanks!\n\n\tMaria"_s, {}, *new TextSelection(&page), &page);
    press(&text, Qt::Key_A, u"a"_s);
    press(&text, Qt::Key_C, u"c"_s);
    EXPECT_EQ(copied(), u"Hi Tom,\nthanks!\n\n\tMaria"_s);
}

TEST_F(MarkdownViewTest, CopiesCodeUnchanged)
{
    MarkdownView view(u"```python\n\tif a:\n\n\t\tb \n```"_s);
    // The button copies the code without its fences, but with the tabs, the empty line and the
    // space at the end.
    view.findChild<CopyButton*>()->click();
    EXPECT_EQ(copied(), u"\tif a:\n\n\t\tb "_s);
    EXPECT_EQ(view.findChild<CopyButton*>()->text(), u"Copied"_s);
}
