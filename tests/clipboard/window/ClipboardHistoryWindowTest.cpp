/*
 * Drives the real history window with synthetic key and mouse events and checks the visible rows,
 * the stored entries and the text it asks to paste. The window works on the store inherited from
 * History, while scripted replacements stand in for the keyring, workspace, pointer watcher and
 * pasteboard. Tests usually fill the store, call open() and then send input. Focus, alerts and
 * hiding take effect with a delay, so those checks wait.
 */
#include "clipboard/window/ClipboardHistoryWindow.h"

#include "clipboard/History.h"
#include "clipboard/window/ClipboardPreview.h"
#include "panel/Controls.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedPointerWatcher.h"
#include "support/ScriptedWorkspace.h"
#include "support/ShownAlert.h"
#include "ui/controls/Button.h"
#include "ui/controls/SearchField.h"
#include "ui/controls/SegmentedControl.h"

#include <QPlainTextEdit>
#include <QToolButton>

using namespace Qt::StringLiterals;
using Action = ClipboardListView::Action;

class ClipboardHistoryWindowTest : public testing::Test, public History
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        install<Workspace, ScriptedWorkspace>();
        install<PointerWatcher, ScriptedPointerWatcher>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
    }

    // Pasted texts are appended rather than replaced, so a second paste in the same test would
    // show up in the comparison.
    void SetUp() override
    {
        QObject::connect(&window, &ClipboardHistoryWindow::pasteRequested,
                         [this](const ClipboardItem& item) { pasted += item.content.toStdString(); });
    }

    // Keys go to the window's focus widget, so tests call this before key(). A failed assertion
    // here leaves only this helper, not the calling test.
    void open()
    {
        window.showWindow();
        ASSERT_TRUE(waitUntil([&] { return window.isActiveWindow(); }));
    }

    // Delivers the event directly and returns after it was handled. The text matters for keys that
    // type something, and isRepeated imitates a key that is held down.
    void key(QKeyCombination key, const QString& text = {}, bool isRepeated = false)
    {
        QKeyEvent event(QEvent::KeyPress, key.key(), key.keyboardModifiers(), text, isRepeated);
        QApplication::sendEvent(window.focusWidget(), &event);
    }

    static void mouse(QWidget* widget, QEvent::Type type, QPoint place)
    {
        QMouseEvent event(type, place, widget->mapToGlobal(place), Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
        QApplication::sendEvent(widget, &event);
    }

    static void click(QWidget* widget, QPoint place)
    {
        mouse(widget, QEvent::MouseButtonPress, place);
        mouse(widget, QEvent::MouseButtonRelease, place);
    }

    // Pasting has no button of its own. It's triggered by the row itself, so its place is the
    // middle of the row.
    QPoint placeOf(int number, Action action) const
    {
        const QRect row = list->visualRect(list->model()->index(number, 0));
        return (action == Action::paste ? row : ClipboardHistoryRowView::buttonRect(action, row)).center();
    }

    static inline ScriptedPasteboard* pasteboard;
    // The order of these members matters: the window needs the store from the base class, and the
    // list is looked up inside the finished window.
    ClipboardHistoryWindow window{store};
    ClipboardListView* const list = window.findChild<ClipboardListView*>();
    std::string pasted;
};

TEST_F(ClipboardHistoryWindowTest, PastesTheSelectedEntryWithEnter)
{
    // Entry 0 is the newest, so entry 51 is the last row of the second page.
    addNumbered(52);
    open();
    EXPECT_TRUE(shows(window, u"Page 1/2"_s));
    EXPECT_TRUE(shows(window, u"52 items"_s));
    controlNamed<QAbstractButton>(window, u"Next Page"_s)->click();
    key(Qt::Key_Up);
    key(Qt::Key_Down);
    key(Qt::Key_Down);
    EXPECT_EQ(list->currentIndex().data(), u"entry 51"_s);
    key(Qt::Key_Return);
    EXPECT_EQ(pasted, "entry 51");
    EXPECT_FALSE(window.isVisible());
}

TEST_F(ClipboardHistoryWindowTest, PreviewsAndDeletesEntriesByKeyboard)
{
    addNumbered(4);
    open();
    // This first Delete must not remove an entry. Only after Tab does the key act on the list, as
    // the stored texts below confirm.
    key(Qt::Key_Delete);
    key(Qt::Key_Tab);
    key(Qt::Key_Down);
    key(Qt::Key_Space, u" "_s);
    const auto* preview = window.findChild<ClipboardPreview*>();
    EXPECT_TRUE(preview->isVisible());
    EXPECT_EQ(preview->findChild<QPlainTextEdit*>()->toPlainText(), u"entry 1"_s);
    // Escape closes just the preview while it's open. The window stays for the next keys.
    key(Qt::Key_Escape);
    EXPECT_FALSE(preview->isVisible());
    ASSERT_TRUE(window.isVisible());

    key(Qt::Key_Delete);
    // A held key must not go on deleting, so the repeated event is ignored. The fresh press below
    // deletes entry 2, which has taken the place of entry 1 in the selection.
    key(Qt::Key_Delete, {}, true);
    EXPECT_EQ(stored(), "entry 0|entry 2|entry 3");
    key(Qt::Key_Delete);
    EXPECT_EQ(stored(), "entry 0|entry 3");
    // Typing still filters while the list handles the keys, so Return pastes entry 0 instead of
    // the entry selected before.
    key(Qt::Key_0, u"0"_s);
    key(Qt::Key_Return);
    EXPECT_EQ(pasted, "entry 0");
}

TEST_F(ClipboardHistoryWindowTest, PreservesTheSelectionWhenPinning)
{
    addNumbered(3);
    open();
    key(Qt::Key_Down);
    key(Qt::Key_Down);
    // The first press pins entry 2, which moves it to row 0. The second unpins it, and it returns
    // to row 2. The selection has to follow the entry, not the row number.
    for (const int row : {0, 2}) {
        key(Qt::CTRL | Qt::Key_P, u"\x10"_s);
        EXPECT_EQ(list->currentIndex().row(), row);
        EXPECT_EQ(list->currentIndex().data(), u"entry 2"_s);
    }
}

TEST_F(ClipboardHistoryWindowTest, ClearsFiltersWhenClickedAgainOrClosed)
{
    open();
    EXPECT_TRUE(shows(window, u"shows up here"_s));
    add(u"a == b;"_s);
    add(u"words"_s);
    auto* types = window.findChild<SegmentedControl*>();
    // Clicking the same segment again switches its filter off: one row, both rows, one row. The
    // loop ends with the filter on, which the next step needs.
    for (const int rows : {1, 2, 1}) {
        click(types, types->tabRect(2).center());
        EXPECT_EQ(list->model()->rowCount(), rows);
    }
    // "words" contains a w but is hidden by the type filter, so the two filters together match
    // nothing. Return then has nothing to paste.
    key(Qt::Key_W, u"w"_s);
    EXPECT_TRUE(shows(window, u"No matching entries"_s));
    key(Qt::Key_Return);
    key(Qt::Key_Escape);
    EXPECT_FALSE(window.isVisible());
    EXPECT_EQ(pasted, "");
    // Both entries are back, so closing has reset the type filter as well as the query.
    window.showWindow();
    EXPECT_EQ(list->model()->rowCount(), 2);
    EXPECT_TRUE(waitUntil([&] { // the button that clears the field disappears
        return std::ranges::count_if(window.findChild<SearchField*>()->findChildren<QToolButton*>(),
                                     &QWidget::isVisible) == 1;
    }));
}

TEST_F(ClipboardHistoryWindowTest, ActsOnlyOnTheClickedEntry)
{
    addNumbered(3);
    open();
    // Pinning entry 2 reorders the rows to 2, 0, 1. Row 1 is therefore entry 0 when it's removed,
    // and row 0 is entry 2 when it's copied. The stored texts are listed by age and ignore the
    // pin.
    click(list->viewport(), placeOf(2, Action::pin));
    click(list->viewport(), placeOf(1, Action::remove));
    EXPECT_EQ(stored(), "entry 1|entry 2");
    click(list->viewport(), placeOf(0, Action::copy));
    EXPECT_EQ(await(pasteboard->text()), u"entry 2"_s);
    EXPECT_TRUE(pasteboard->isOwnChange());

    const QPoint first = placeOf(0, Action::paste);
    // Press and release must hit the same entry, not just the same place. The filter changes the
    // row in between, so this release does nothing, while the complete click afterwards pastes.
    mouse(list->viewport(), QEvent::MouseButtonPress, first);
    key(Qt::Key_1, u"1"_s); // now there's another entry under the pointer
    mouse(list->viewport(), QEvent::MouseButtonRelease, first);
    EXPECT_EQ(pasted, "");
    click(list->viewport(), first);
    EXPECT_EQ(pasted, "entry 1");
}

TEST_F(ClipboardHistoryWindowTest, ShowsRowButtonsOnHover)
{
    addNumbered(3);
    open();
    // Compares 17 by 17 pixel squares around the places of two buttons. Without buttons both show
    // the same empty background, and with buttons the icons make them differ.
    const auto hasButtons = [this](int number) {
        const auto inkOf = [&](Action action) {
            return list->viewport()->grab(QRect(placeOf(number, action), QSize(1, 1)).adjusted(-8, -8, 8, 8)).toImage();
        };
        return inkOf(Action::copy) != inkOf(Action::remove);
    };
    EXPECT_FALSE(hasButtons(1));
    QCursor::setPos(list->viewport()->mapToGlobal(placeOf(1, Action::remove)));
    EXPECT_TRUE(waitUntil([&] { return hasButtons(1); }));
    // The next entry moves up under the resting pointer and must show its buttons although the
    // pointer hasn't moved.
    click(list->viewport(), placeOf(1, Action::remove));
    EXPECT_TRUE(waitUntil([&] { return hasButtons(1); }));
    EXPECT_FALSE(hasButtons(0));
}

TEST_F(ClipboardHistoryWindowTest, ClearsUnpinnedEntriesAfterConfirmation)
{
    add(u"pinned"_s, true);
    add(u"other"_s);
    open();
    for (const auto& [answer, rows] : {std::pair{u"Cancel"_s, 2}, {u"Clear"_s, 1}}) {
        window.findChild<Button*>()->click();
        // The alert must be active before its button is pressed, and gone before the next round
        // opens another one.
        ASSERT_TRUE(waitUntil([] { return shownAlert() && shownAlert()->isActiveWindow(); }));
        press(answer);
        ASSERT_TRUE(waitUntil([&] { return !window.findChild<QDialog*>(); }));
        EXPECT_EQ(list->model()->rowCount(), rows);
    }
    EXPECT_EQ(stored(), "pinned");
}

TEST_F(ClipboardHistoryWindowTest, StaysOpenAfterBriefFocusLoss)
{
    open();
    // Focus is lost and regained before the window reacts, so it stays. Hiding is delayed, and the
    // second loss lasts long enough for it to happen.
    QApplication::setActiveWindow(nullptr);
    QApplication::setActiveWindow(&window);
    EXPECT_TRUE(window.isVisible());
    QApplication::setActiveWindow(nullptr);
    EXPECT_TRUE(waitUntil([&] { return !window.isVisible(); }));
}
