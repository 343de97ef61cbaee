/*
 * Holds the chord, plays a recorded sentence and checks where the text arrives and how often. Most
 * tests first wait until their field has the keyboard, because the text belongs to the window in
 * use. After the keys are released, the words travel through speech recognition and the model
 * before they're pasted, so the tests wait for the field to change. Two of them end the program in
 * the middle of this path.
 */
#include "e2e/Dictating.h"

#include <csignal>
#include <QGuiApplication>
#include <QPlainTextEdit>
#include <QScreen>

using DictationTest = Dictating;

TEST_F(DictationTest, PastesSpeechOnceIntoTheActiveField)
{
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });

    speak();
    QGuiApplication::primaryScreen()->grabWindow(0).save(u"build/test/dictation.png"_s);
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return !field.toPlainText().isEmpty(); }));
    // The overlay disappears when the dictation is over. Comparing only then would also reveal a
    // second paste, which a check right after the first change could miss.
    EXPECT_TRUE(waitUntil([] { return overlay().isEmpty(); }));
    EXPECT_EQ(field.toPlainText().toStdString(), "Go forward ten meters.");
}

TEST_F(DictationTest, PastesEachSentenceIntoItsOwnWindow)
{
    // Holds the first answer back for five seconds, so that the second sentence is spoken while
    // the first is still under way.
    model.on("/api/generate").pause(5s).send(R"({"response": "Go forward ten meters.", "done": true})").finish();
    QPlainTextEdit letter, notes;
    for (QPlainTextEdit* field : {&letter, &notes}) {
        field->show();
        frontmost([&](const Application& application) { return application.window == field->winId(); });
        speak();
        // In the second round, an empty letter proves that recording began again before the first
        // sentence was finished.
        EXPECT_EQ(letter.toPlainText(), QString()) << "the next sentence had to wait";
        fingers.release();
    }
    EXPECT_TRUE(waitUntil([&] { return !letter.toPlainText().isEmpty() && !notes.toPlainText().isEmpty(); }));
    EXPECT_EQ(letter.toPlainText(), notes.toPlainText());
    // Pasting into the letter mustn't leave it in front, because the user is already working in
    // the notes.
    EXPECT_TRUE(notes.isActiveWindow());
}

TEST_F(DictationTest, PastesIntoTheFieldBehindTheSettings)
{
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });
    ASSERT_TRUE(user.openSettings(u"AI Provider"_s)); // where new users read how to dictate

    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"Go forward ten meters."; }));
}

TEST_F(DictationTest, PastesIntoANewlyOpenedWindow)
{
    ASSERT_TRUE(user.openSettings(u"AI Provider"_s));
    QPlainTextEdit field;
    // The chord goes down while the settings are in front and the field isn't open yet. The text
    // must still go to the field, so the target can't be fixed when the keys are pressed.
    fingers.press({"Control_R", "Shift_L"});
    field.show(); // closes the settings
    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"Go forward ten meters."; }));
}

TEST_F(DictationTest, RecordsWhileLoadingAndQuitsWhileDecoding)
{
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });

    speak();
    fingers.release();
    ASSERT_TRUE(await(happened(&field, &QPlainTextEdit::textChanged, patience)));
    // The beginning of the sentence is what would be missing if recording had waited for the
    // speech engine.
    EXPECT_TRUE(model.requests().back().body.contains("Go forward"));
    ASSERT_TRUE(waitUntil([] { return overlay().isEmpty(); }));

    speak();
    fingers.release();
    // Sent right after the release, while the second sentence is still being worked on. The
    // program has to end properly and not crash, hence the check of the exit code.
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
}

TEST_F(DictationTest, PastesSpeechAfterACrash)
{
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });
    speak();
    // The keys are still down and the microphone is in use, so the program gets no chance to clean
    // up. The next start has to cope with whatever that leaves behind.
    kill(pid_t(quorin.processId()), SIGKILL);
    ASSERT_TRUE(quorin.hasEnded());
    fingers.release();

    const size_t requests = model.requests().size();
    quorin.start();
    ASSERT_TRUE(model.waitForRequests(requests + 1));
    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"Go forward ten meters."; }));
}

TEST_F(DictationTest, OffersEnglishForUnsupportedLanguages)
{
    // The fixture has already started the program with English chosen. It has to run again in a
    // Finnish locale and with settings that don't ask for English, or the offer wouldn't appear.
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    QProcessEnvironment finnish;
    finnish.insert(u"LC_ALL"_s, u"fi_FI.UTF-8"_s);
    quorin.addToEnvironment(finnish);
    quorin.useOllama(model.url());
    const size_t requests = model.requests().size();
    quorin.start();
    ASSERT_TRUE(model.waitForRequests(requests + 1));
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });

    fingers.press({"Control_R", "Shift_L"});
    ASSERT_TRUE(waitUntil([] { return !overlay().isEmpty(); }));
    fingers.release();
    ASSERT_TRUE(user.click(u"Dictate in English"_s));
    // The click went to another window, so the field needs the keyboard back before the next
    // sentence.
    frontmost([&](const Application& application) { return application.window == field.winId(); });
    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"Go forward ten meters."; }));
}

TEST_F(DictationTest, PastesTerminalCommandsWithoutRunningThem)
{
    QProcess terminal;
    const QString typed = quorin.home() + u"/typed"_s;
    // The shell writes the file only after it has read a whole line. As long as the file is
    // missing, nobody has pressed Enter. The model's answer ends with a line break, which the
    // program must leave out when it pastes the command.
    terminal.start(u"xterm"_s, {u"-e"_s, u"sh"_s, u"-c"_s, u"read line; printf '%s' \"$line\" >"_s + typed});
    frontmost([](const Application& application) { return application.kind == ApplicationKind::terminal; });

    speak();
    // Only if the overlay was there does its absence show that the dictation has ended.
    ASSERT_TRUE(waitUntil([] { return !overlay().isEmpty(); }));
    fingers.release();
    // Counts only requests for a text, because the program may ask for the list of models in
    // between.
    ASSERT_TRUE(waitUntil([&] { return modelRequests() == 1; }));
    EXPECT_TRUE(waitUntil([] { return overlay().isEmpty(); }));
    EXPECT_FALSE(QFile::exists(typed));
    output(u"xdotool"_s, {u"key"_s, u"Return"_s});
    EXPECT_TRUE(waitUntil([&] { return terminal.state() == QProcess::NotRunning; }));
    EXPECT_EQ(readFile(typed).toStdString(), "forward --meters 10");
}
