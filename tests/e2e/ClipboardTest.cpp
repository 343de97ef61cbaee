/*
 * Copies text in a field of the test and in a terminal, and lets the program paste it back from
 * its history. Each copy is followed by a wait until the database holds the expected number of
 * items, because the program notices copies on its own time. The tests also wait for the right
 * process to be in front before keys are pressed, since a paste goes to the window that was active
 * before the history opened.
 */
#include "base/Files.h"
#include "e2e/User.h"
#include "platform/Workspace.h"
#include "storage/SqliteDatabase.h"
#include "storage/SqliteError.h"
#include "storage/SqliteStatement.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"

#include <gtest/gtest.h>
#include <QPlainTextEdit>
#include <signal.h>

using namespace Qt::StringLiterals;

/// Copies text in two other programs, and pastes it with real keystrokes.
class ClipboardTest : public testing::Test
{
protected:
    void SetUp() override
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        quorin.useOllama(model.url());
        startQuorin();
    }

    void startQuorin()
    {
        // Counted before the start because the server keeps the earlier requests. After a restart,
        // an old request would otherwise pass for the new one.
        const size_t before = model.requests().size();
        quorin.start();
        // It asks for the model once it's running.
        ASSERT_TRUE(model.waitForRequests(before + 1));
    }

    // Compares processes and not windows, so one with several windows in front order can't be told
    // apart here.
    static bool isInFront(qint64 processId)
    {
        return waitUntil([&] {
            const std::optional<Application> application = Workspace::shared().frontmostApplication();
            return application && application->processId == processId;
        });
    }

    // Waits for exactly this count, so an item stored twice makes it fail. Without the write-ahead
    // log the program hasn't begun to write, and there's nothing to count.
    bool hasStored(int count) const
    {
        const QString path = folder + u"/clipboard-history.db"_s;
        return waitUntil([&] {
            if (!QFile::exists(path + u"-wal"_s))
                return false;
            try {
                SqliteDatabase database(path);
                SqliteStatement select(database, u"SELECT count(*) FROM clipboard_items"_s);
                return select.next() && select.number(0) == count;
            } catch (const SqliteError&) {
                return false; // the table doesn't exist yet
            }
        });
    }

    void type(std::initializer_list<const char*> keys)
    {
        fingers.press(keys);
        fingers.release();
    }

    // The letters narrow the list until the wanted item is the one that Return pastes. They're
    // typed one at a time, and only once the history has the keyboard.
    void pasteFromHistory(std::initializer_list<const char*> letters)
    {
        type({"Super_L", "Shift_L", "v"});
        ASSERT_TRUE(isInFront(quorin.processId()));
        for (const char* letter : letters)
            type({letter});
        type({"Return"});
    }

    HttpServer model;
    Program quorin;
    User user{quorin};
    const QString folder = quorin.home() + u"/.local/share/Quorin"_s;
    Fingers fingers;
};

TEST_F(ClipboardTest, PastesCopiedTextAfterARestart)
{
    QPlainTextEdit field(u"words from the field"_s);
    field.show();
    ASSERT_TRUE(isInFront(QCoreApplication::applicationPid()));
    field.selectAll();
    field.cut();
    ASSERT_TRUE(hasStored(1));

    QProcess terminal;
    const QString typed = quorin.home() + u"/typed"_s;
    // In raw mode, head gets the characters without waiting for Enter and ends after 20 bytes, the
    // exact length of "words from the field". The shell creates the file when head starts, so its
    // existence shows that the terminal is ready. The option puts a mouse selection on the
    // clipboard.
    terminal.start(u"xterm"_s, {u"-xrm"_s, u"XTerm*selectToClipboard: true"_s, u"-e"_s,
                                u"echo marked; stty raw; head -c 20 >"_s + typed});
    ASSERT_TRUE(isInFront(terminal.processId()));
    ASSERT_TRUE(waitUntil([&] { return QFile::exists(typed); }));
    // A double click on the first word selects and copies it.
    output(u"xdotool"_s, u"getactivewindow mousemove --window %1 8 8 click --repeat 2 --delay 20 1"_s.split(u' '));
    ASSERT_TRUE(hasStored(2));

    pasteFromHistory({"f", "i", "e"});
    ASSERT_TRUE(waitUntil([&] { return terminal.state() == QProcess::NotRunning; }));
    EXPECT_EQ(readFile(typed).toStdString(), "words from the field");

    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    startQuorin();
    ASSERT_TRUE(isInFront(QCoreApplication::applicationPid()));
    field.setPlainText(u"()"_s);
    // Puts the cursor between the parentheses, so the result shows that the text went in at the
    // cursor and replaced nothing.
    field.moveCursor(QTextCursor::NextCharacter);
    pasteFromHistory({"r", "k"});
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() != u"()"; }));
    EXPECT_EQ(field.toPlainText().toStdString(), "(marked)");
    // Still two, because neither the restart nor the pasted texts may add items.
    EXPECT_TRUE(hasStored(2));
}

TEST_F(ClipboardTest, PastesIntoTheWindowBehindTheSettings)
{
    QPlainTextEdit field(u"words"_s);
    field.show();
    ASSERT_TRUE(isInFront(QCoreApplication::applicationPid()));
    field.selectAll();
    // Cutting empties the field, so "words" can only return by being pasted.
    field.cut();
    ASSERT_TRUE(hasStored(1));

    ASSERT_TRUE(user.openSettings(u"Clipboard"_s));
    ASSERT_TRUE(user.click(u"Clipboard History"_s));
    ASSERT_TRUE(user.click(u"words"_s));
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"words"; }));
}
