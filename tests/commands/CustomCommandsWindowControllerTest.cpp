/*
 * Drives the command window with synthetic key presses, clicks and menu actions, then compares the
 * store behind it with what was entered. Tests start from two stored commands, A and B, in a shown
 * window. The helpers run the event loop or wait for a condition, so that deferred work is done
 * before an expectation reads the store.
 */
#include "commands/window/CustomCommandsWindowController.h"

#include "base/Files.h"
#include "commands/Commands.h"
#include "panel/Controls.h"
#include "support/Await.h"
#include "support/ShownAlert.h"

#include <QAction>
#include <QFileDialog>
#include <QLineEdit>
#include <QListWidget>
#include <QMimeData>
#include <QPlainTextEdit>

using namespace Qt::StringLiterals;

class CustomCommandsWindowControllerTest : public testing::Test, protected Commands
{
protected:
    void SetUp() override
    {
        // The phrase itself contains a comma. Splitting it again while another field is saved
        // would turn it into two phrases.
        store->addCommand({.name = u"A"_s, .triggerPhrases = {u"well, then"_s}});
        store->addCommand({.name = u"B"_s});
        window.show();
        turnEventLoop();
    }

    static void type(QWidget* control, const QString& text)
    {
        for (const QChar letter : text) {
            // Text widgets insert the event's text and ignore which letter key it names, so Key_A
            // can stand for any character. Return needs its real key code to finish editing.
            QKeyEvent key(QEvent::KeyPress, letter == u'\r' ? Qt::Key_Return : Qt::Key_A, Qt::NoModifier, letter);
            QApplication::sendEvent(control, &key);
            turnEventLoop();
        }
    }

    QLineEdit* field(const QString& name) { return controlNamed<QLineEdit>(window, name); }
    void click(const QString& name) { controlNamed<QAbstractButton>(window, name)->click(); }

    void trigger(const QString& text)
    {
        for (QAction* action : window.findChildren<QAction*>())
            if (action->text() == text)
                action->trigger();
    }

    void chooseFile(const QString& action, const QString& file)
    {
        trigger(action);
        // QFileDialog makes accept() protected, but it is public in QDialog. The line edit looked
        // up below exists only in Qt's own dialog, not in a native one.
        QDialog* dialog = window.findChild<QFileDialog*>();
        // A failed assertion leaves only this helper; the calling test goes on.
        ASSERT_TRUE(dialog);
        dialog->findChild<QLineEdit*>(u"fileNameEdit"_s)->setText(file);
        dialog->accept();
        // Without this wait, the next call could find the old dialog.
        ASSERT_TRUE(waitUntil([&] { return !window.findChild<QFileDialog*>(); }));
    }

    static QString dismissAlert()
    {
        // An empty result makes the caller's contains() check fail instead of dereferencing a
        // missing alert.
        if (!waitUntil(shownAlert))
            return {};
        const QString text = shownAlert()->windowTitle() + shownText();
        press(u"OK"_s);
        return text;
    }

    // Must stay above list and prompt, whose initializers search this window.
    CustomCommandsWindowController window{*store};
    QListWidget* list = window.findChild<QListWidget*>();
    QPlainTextEdit* prompt = window.findChild<QPlainTextEdit*>();
};

TEST_F(CustomCommandsWindowControllerTest, SavesThePromptWhileTyping)
{
    type(prompt, u"abc"_s);
    EXPECT_EQ(at(0).promptTemplate, u"abc"_s);
    EXPECT_EQ(at(0).triggerPhrases, QStringList{u"well, then"_s});
}

TEST_F(CustomCommandsWindowControllerTest, SavesFieldsAfterEditing)
{
    list->setCurrentRow(1);
    // Typed without Return, so this is still a draft. The rename from outside must refresh the
    // name field without saving or discarding it.
    type(field(u"Phrases"_s), u" one ,, tw"_s);
    CustomVoiceCommand renamed = at(1);
    renamed.name = u"Renamed"_s;
    store->updateCommand(renamed);
    turnEventLoop();
    EXPECT_EQ(field(u"Name"_s)->text(), u"Renamed"_s);
    EXPECT_EQ(at(1).triggerPhrases, QStringList());

    // The field now holds " one ,, two,". Saving splits at commas, trims the parts and drops empty
    // ones, which leaves "one" and "two".
    type(field(u"Phrases"_s), u"o,\r"_s);
    EXPECT_EQ(at(1).triggerPhrases, QStringList({u"one"_s, u"two"_s}));
    // A list of nothing but separators leaves the restriction unset rather than storing an empty
    // list.
    type(field(u"Only in"_s), u" ,\r"_s);
    EXPECT_FALSE(at(1).targetApps);
}

TEST_F(CustomCommandsWindowControllerTest, SavesEditsToTheRightCommand)
{
    // No edit in this test ends with Return. Changing the row, duplicating, adding and closing
    // each have to save the draft to the command it was typed for.
    type(field(u"Only in"_s), u"Mail"_s);
    list->setCurrentRow(1);
    type(field(u"Only in"_s), u"Notes"_s);
    trigger(u"Duplicate Command"_s);
    // Typing starts at the beginning of the copied name, so "B Copy" becomes "2B Copy".
    type(field(u"Name"_s), u"2"_s);
    click(u"Add Command"_s);
    type(field(u"Name"_s), u"Last"_s);
    window.close();
    EXPECT_EQ(names(), QStringList({u"A"_s, u"B"_s, u"2B Copy"_s, u"Last"_s}));
    EXPECT_EQ(at(0).targetApps, QStringList{u"Mail"_s});
    EXPECT_EQ(at(1).targetApps, QStringList{u"Notes"_s});
    EXPECT_FALSE(at(3).targetApps);
}

TEST_F(CustomCommandsWindowControllerTest, SavesUnfinishedEditsOnExit)
{
    type(field(u"Only in"_s), u"Mail"_s);
    await(store->flush());
    EXPECT_TRUE(readFile(path).contains("Mail"));
}

TEST_F(CustomCommandsWindowControllerTest, ReordersRowsButRejectsOtherDrops)
{
    QMimeData number;
    number.setText(u"1"_s);
    QDragEnterEvent enter({5, 1}, Qt::MoveAction, &number, Qt::LeftButton, {});
    QApplication::sendEvent(list->viewport(), &enter);
    EXPECT_FALSE(enter.isAccepted());

    // Qt counts the destination before the move: 2 means behind the last of two rows. The
    // selection has to follow A to row 1.
    list->model()->moveRow({}, 0, {}, 2);
    turnEventLoop();
    EXPECT_EQ(names(), QStringList({u"B"_s, u"A"_s}));
    EXPECT_EQ(list->currentRow(), 1);
    EXPECT_EQ(field(u"Name"_s)->text(), u"A"_s);
}

TEST_F(CustomCommandsWindowControllerTest, DeletesCommandsAfterConfirmation)
{
    for (const auto& [button, left] : {std::pair{u"Cancel"_s, 2}, {u"Delete Command"_s, 1}, {u"Delete Command"_s, 0}}) {
        EXPECT_FALSE(shows(window, u"Select a command"_s));
        click(u"Delete Command"_s);
        ASSERT_TRUE(waitUntil(shownAlert));
        press(button);
        // After Cancel the count is 2 from the start, so waiting for the dialog to disappear is
        // what matters there.
        ASSERT_TRUE(waitUntil([&] { return !window.findChild<QDialog*>() && list->count() == left; }));
    }
    EXPECT_TRUE(shows(window, u"Select a command"_s));
}

TEST_F(CustomCommandsWindowControllerTest, ExportsAndImportsPackages)
{
    const QString file = folder.filePath(u"mine.quorcommands"_s);
    // The name is entered without a suffix; the export has to add it.
    chooseFile(u"Export Commands…"_s, folder.filePath(u"mine"_s));
    ASSERT_TRUE(waitUntil([&] { return QFileInfo::exists(file); }));
    // The package holds A and B, but only A is missing now. The import therefore reports one
    // command and appends it after B.
    store->deleteCommand(at(0).id);
    chooseFile(u"Import Commands…"_s, file);
    EXPECT_TRUE(dismissAlert().contains(u"1 Command Imported"));

    writeFile(file, "no JSON");
    chooseFile(u"Import Commands…"_s, file);
    EXPECT_TRUE(dismissAlert().contains(u"Couldn't Be Imported"));
    // Files can't be created in /proc, so the export fails even for root.
    chooseFile(u"Export Commands…"_s, u"/proc/mine.quorcommands"_s);
    EXPECT_TRUE(dismissAlert().contains(u"Couldn't Be Exported"));
    EXPECT_EQ(names(), QStringList({u"B"_s, u"A"_s}));
}
