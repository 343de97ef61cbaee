#include "base/Files.h"
#include "base/Json.h"
#include "config/AIProvider.h"
#include "e2e/Program.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/SoundServer.h"

#include <gtest/gtest.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QPlainTextEdit>
#include <QScreen>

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

    void speak()
    {
        fingers.press({"Control_R", "Shift_L"});
        // People begin to speak when they see that they are heard.
        ASSERT_TRUE(
            waitUntil([] { return !output(u"pactl"_s, {u"list"_s, u"short"_s, u"source-outputs"_s}).isEmpty(); }));
        await(sound.play(u"/usr/share/pocketsphinx/test/data/goforward.raw"_s));
    }

    SoundServer sound; // the program finds it through the environment, so it comes first
    HttpServer model;
    Program quorin;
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

TEST_F(DictationTest, ACancelledOneLeavesTheImageOnTheClipboard)
{
    QPlainTextEdit field;
    field.show();
    frontmost([&](const Application& application) { return application.window == field.winId(); });
    QImage image(20, 20, QImage::Format_RGB32);
    image.fill(Qt::red);
    QGuiApplication::clipboard()->setImage(image);

    speak();
    output(u"xdotool"_s, {u"mousemove"_s, u"--window"_s, overlay(), u"367"_s, u"36"_s, u"click"_s, u"1"_s});
    EXPECT_TRUE(waitUntil([] { return overlay().isEmpty(); }));
    fingers.release();
    await(sleepFor(300ms));
    EXPECT_EQ(field.toPlainText().toStdString(), "");
    EXPECT_EQ(QGuiApplication::clipboard()->image().pixelColor(5, 5), QColor(Qt::red));
}
