/*
 * Holds the dictation chord while the user does something else, and checks that the text field,
 * the clipboard and a running job come through unharmed. The first test goes through two canceled
 * dictations and then a completed one, whose arrival shows that nothing from the earlier ones is
 * still on its way.
 */
#include "e2e/Dictating.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QPlainTextEdit>
#include <QShortcut>
#include <QStandardPaths>
#include <QTemporaryDir>

/// Whatever happens to the dictation, it doesn't interfere with what the user was doing.
using HarmlessChordTest = Dictating;

TEST_F(HarmlessChordTest, ShortcutsStillWorkWhileDictating)
{
    QPlainTextEdit field(u"one two three four"_s);
    new QShortcut(QKeySequence(u"Ctrl+Shift+V"_s), &field, &field, &QPlainTextEdit::paste);
    field.moveCursor(QTextCursor::End);
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });
    QClipboard* const clipboard = QGuiApplication::clipboard();
    clipboard->setText(u"kept"_s);

    // With these keys held, each tap on Left selects one more word: first "four", then "three
    // four", then "two three four".
    fingers.press({"Control_R", "Shift_L"});
    for (int word = 0; word < 3; ++word)
        fingers.tap("Left");
    await(playVoice());
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.textCursor().selectedText() == u"two three four"_s; }));
    // This turns false as soon as another process sets the clipboard, even to the same text.
    EXPECT_TRUE(clipboard->ownsClipboard());

    // A user who pauses sees the overlay. By then, Quorin has copied the selection, or has given up on a busy computer.
    speak();
    ASSERT_TRUE(waitUntil([&] { return clipboard->text() == u"kept"_s; }));
    // Together with the held keys, this is Ctrl+Shift+V. It replaces the selected "two three
    // four", so "one " and "kept" remain.
    fingers.tap("v");
    EXPECT_TRUE(waitUntil([] { return !isRecording(); }));
    EXPECT_TRUE(user.sees(u"Write It as Text"_s)) << "the dictated text is lost";
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"one kept"_s; })) << field.toPlainText().toStdString();
    EXPECT_EQ(clipboard->text(), u"kept"_s);

    // Anything that the two canceled dictations had sent would arrive before this.
    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"one kept Go forward ten meters."_s; }));
    EXPECT_EQ(modelRequests(), 1);
}

TEST_F(HarmlessChordTest, DoesNotInterruptJobsInUnknownTerminals)
{
    const QTemporaryDir folder;
    const QString program = folder.filePath(u"unheard"_s); // programs are also recognized by the name of their file
    // The copy's name and the class given below keep both the file and the window from being
    // recognized as xterm.
    ASSERT_TRUE(QFile::copy(QStandardPaths::findExecutable(u"xterm"_s), program));
    QProcess terminal;
    terminal.start(program, {u"-class"_s, u"Unheard"_s, u"-e"_s, u"sleep"_s, u"600"_s});
    frontmost([](const Application& application) { return application.nativeIdentifier == u"Unheard"_s; });

    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([] { return QGuiApplication::clipboard()->text() == u"Go forward ten meters."_s; }));
    // The terminal ends with its command, so this also shows that nothing has interrupted sleep.
    EXPECT_EQ(terminal.state(), QProcess::Running);
    terminal.terminate();
    terminal.waitForFinished();
}

TEST_F(HarmlessChordTest, CancelingPreservesACopiedImage)
{
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });
    QImage image(20, 20, QImage::Format_RGB32);
    image.fill(Qt::red);
    QGuiApplication::clipboard()->setImage(image);

    speak();
    ASSERT_TRUE(user.click(u"Cancel"_s));
    EXPECT_TRUE(waitUntil([] { return overlay().isEmpty(); }));
    fingers.release();
    // Keeps watching for a while, because an unwanted paste could arrive late.
    EXPECT_TRUE(staysSo([&] { return field.toPlainText().isEmpty(); }, 300ms)) << field.toPlainText().toStdString();
    EXPECT_EQ(QGuiApplication::clipboard()->image().pixelColor(5, 5), QColor(Qt::red));
}
