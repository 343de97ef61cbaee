#include "base/Files.h"
#include "base/Json.h"
#include "base/Process.h"
#include "config/AIProvider.h"
#include "e2e/User.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/SoundServer.h"

#include <csignal>
#include <gtest/gtest.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QPlainTextEdit>
#include <QScreen>
#include <QShortcut>

using namespace Qt::StringLiterals;

/// Keys held as on a keyboard, a recorded voice through a microphone, and a model that makes a sentence of the words.
class DictationTest : public testing::Test
{
protected:
    void SetUp() override
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        model.answer("/api/generate", [](const HttpServer::Request& request) -> QByteArray {
            const bool isCommand = request.body.contains("terminal");
            const QByteArray text = isCommand ? "forward --meters 10\\n" : "Go forward ten meters.";
            return R"({"response": ")" + text + R"(", "done": true})";
        });
        const QJsonObject settings{{u"hasShownSettingsOnFirstLaunch"_s, true},
                                   {u"aiProvider"_s, int(AIProvider::ollama)},
                                   {u"ollamaBaseURL"_s, model.url()},
                                   {u"useEnglishSpeechRecognition"_s, true}};
        writeFile(quorin.home() + u"/.local/share/Quorin/settings.json"_s, Json::compact(settings));
        quorin.listenWithPocketSphinx();
        quorin.start();
        // It asks for the model once it is up.
        ASSERT_TRUE(model.waitForRequests(1));
    }

    /// Waits until the application that matches has the keyboard.
    static Application frontmost(auto matches)
    {
        std::optional<Application> application;
        EXPECT_TRUE(waitUntil([&] {
            application = Workspace::shared().frontmostApplication();
            return application && matches(*application);
        }));
        return application.value_or(Application());
    }

    static QString overlay()
    {
        return output(u"xdotool"_s, {u"search"_s, u"--onlyvisible"_s, u"--classname"_s, u"^quorin$"_s});
    }

    /// Without blocking: Quorin may be asking this process for its clipboard.
    static bool isRecording()
    {
        return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
    }

    Task<> playVoice() { return sound.play(u"/usr/share/pocketsphinx/test/data/goforward.raw"_s); }

    void speak()
    {
        fingers.press({"Control_R", "Shift_L"});
        // People begin to speak when they see that they are heard.
        ASSERT_TRUE(waitUntil(isRecording));
        await(playVoice());
    }

    qsizetype questionsToTheModel() const
    {
        return std::ranges::count(model.requests(), "/api/generate", &HttpServer::Request::path);
    }

    SoundServer sound; // the program finds it through the environment, so it comes first
    HttpServer model;
    Program quorin;
    User user{quorin};
    Fingers fingers;
};

TEST_F(DictationTest, SpeechBecomesTextInTheFieldInFrontOnce)
{
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });

    speak();
    QGuiApplication::primaryScreen()->grabWindow(0).save(u"build/test/dictation.png"_s);
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return !field.toPlainText().isEmpty(); }));
    EXPECT_TRUE(waitUntil([] { return overlay().isEmpty(); }));
    EXPECT_EQ(field.toPlainText().toStdString(), "Go forward ten meters.");
}

TEST_F(DictationTest, TheEngineHearsWhatIsSaidWhileItLoadsAndLetsQuorinEndWhileItDecodes)
{
    quorin.listenWithPocketSphinx(false);
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });

    speak();
    fingers.release();
    ASSERT_TRUE(await(happened(&field, &QPlainTextEdit::textChanged, 60s)));
    EXPECT_TRUE(model.requests().back().body.contains("Go forward"));
    ASSERT_TRUE(waitUntil([] { return overlay().isEmpty(); }));

    speak();
    fingers.release();
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
}

TEST_F(DictationTest, ATerminalGetsACommandThatDoesNotRunYet)
{
    QProcess terminal;
    const QString typed = quorin.home() + u"/typed"_s;
    terminal.start(u"xterm"_s, {u"-e"_s, u"sh"_s, u"-c"_s, u"read line; printf '%s' \"$line\" >"_s + typed});
    frontmost([](const Application& application) { return application.kind == ApplicationKind::terminal; });

    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([] { return overlay().isEmpty(); }));
    EXPECT_FALSE(QFile::exists(typed));
    output(u"xdotool"_s, {u"key"_s, u"Return"_s});
    EXPECT_TRUE(waitUntil([&] { return terminal.state() == QProcess::NotRunning; }));
    EXPECT_EQ(readFile(typed).toStdString(), "forward --meters 10");
}

TEST_F(DictationTest, ShortcutsDoTheirOwnWorkWhileSomebodySpeaks)
{
    QPlainTextEdit field(u"one two three four"_s);
    new QShortcut(QKeySequence(u"Ctrl+Shift+V"_s), &field, &field, &QPlainTextEdit::paste);
    field.moveCursor(QTextCursor::End);
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });
    QClipboard* const clipboard = QGuiApplication::clipboard();
    clipboard->setText(u"kept"_s);

    fingers.press({"Control_R", "Shift_L"});
    for (int word = 0; word < 3; ++word)
        fingers.tap("Left");
    await(playVoice());
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.textCursor().selectedText() == u"two three four"_s; }));
    EXPECT_TRUE(clipboard->ownsClipboard());

    // Who hesitates sees the overlay, and Quorin has copied the selection by then.
    speak();
    ASSERT_TRUE(waitUntil([&] { return !clipboard->ownsClipboard() && clipboard->text() == u"kept"_s; }));
    fingers.tap("v");
    EXPECT_TRUE(waitUntil([] { return overlay().isEmpty() && !isRecording(); }));
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"one kept"_s; })) << field.toPlainText().toStdString();
    EXPECT_EQ(clipboard->text(), u"kept"_s);

    // Whatever those two had sent would have come before this.
    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([&] { return field.toPlainText() == u"one keptGo forward ten meters."_s; }));
    EXPECT_EQ(questionsToTheModel(), 1);
}

TEST_F(DictationTest, AJobInAnUnknownTerminalSurvives)
{
    QProcess terminal;
    terminal.start(u"xterm"_s, {u"-class"_s, u"Unheard"_s, u"-e"_s, u"sleep"_s, u"600"_s});
    frontmost([](const Application& application) { return application.nativeIdentifier == u"Unheard"_s; });

    speak();
    fingers.release();
    EXPECT_TRUE(waitUntil([] { return QGuiApplication::clipboard()->text() == u"Go forward ten meters."_s; }));
    EXPECT_EQ(terminal.state(), QProcess::Running);
    terminal.terminate();
    terminal.waitForFinished();
}

TEST_F(DictationTest, ACancelledOneLeavesTheImageOnTheClipboard)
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
    await(sleepFor(300ms));
    EXPECT_EQ(field.toPlainText().toStdString(), "");
    EXPECT_EQ(QGuiApplication::clipboard()->image().pixelColor(5, 5), QColor(Qt::red));
}
