#include "base/Files.h"
#include "base/Json.h"
#include "base/Process.h"
#include "e2e/Program.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/ServerProcess.h"
#include "support/SoundServer.h"

#include <csignal>
#include <gmock/gmock.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QJsonArray>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

/// The commands of docs/companion.md as an extension, and a terminal that calls itself the editor.
class ExtensionTest : public testing::Test
{
protected:
    void SetUp() override
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        model.on("/api/generate")
            .send("{\"response\": \"return a\"}\n")
            .send("{\"response\": \" + b\"}\n{\"response\": \"\", \"done\": true}\n")
            .finish();
        model.answer("/api/generate", R"json({"response": "forward(10)", "done": true})json");
        const QJsonObject settings{{u"hasShownSettingsOnFirstLaunch"_s, true},
                                   {u"ollamaBaseURL"_s, model.url()},
                                   {u"useEnglishSpeechRecognition"_s, true}};
        writeFile(folder + u"/settings.json"_s, Json::compact(settings));
        quorin.listenWithPocketSphinx();
        quorin.start();
        ASSERT_TRUE(waitUntil([&] {
            QTcpSocket probe;
            probe.connectToHost(QHostAddress::LocalHost, quorin.port());
            return probe.waitForConnected();
        }));
        editor.launch(u"xterm"_s, {u"-name"_s, u"code"_s, u"-class"_s, u"Code"_s, u"-e"_s, u"sleep"_s, u"600"_s});
        ASSERT_TRUE(waitUntil([] {
            const std::optional<Application> application = Workspace::shared().frontmostApplication();
            return application && application->bundleIdentifier == u"com.microsoft.VSCode"_s;
        }));
        extension = runProcess(documentedCommands(), {.onLine = [this](const QByteArray& line) { printed += line; }},
                               killExtension.get_token());
        ASSERT_TRUE(waitUntil([&] { return printed.contains(R"({"type":"done"})"); })) << printed.toStdString();
    }

    void TearDown() override
    {
        killExtension.request_stop();
        EXPECT_TRUE(waitUntil([&] { return !extension || extension->isReady(); }));
    }

    ProcessCommand documentedCommands() const
    {
        const QRegularExpression block(u"```sh\n(.*?)```"_s, QRegularExpression::DotMatchesEverythingOption);
        QString script;
        for (const QRegularExpressionMatch& match :
             block.globalMatch(QString::fromUtf8(readFile(u"docs/companion.md"_s))))
            script += match.captured(1);
        ProcessCommand command = ProcessCommand::shell(script);
        command.folder = quorin.home();
        command.environment = {{u"HOME"_s, quorin.home()}, {u"QUORIN_PORT"_s, QString::number(quorin.port())}};
        return command;
    }

    void speak()
    {
        fingers.press({"Control_R", "Shift_L"});
        ASSERT_TRUE(waitUntil([] {
            return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
        }));
        await(sound.play(u"/usr/share/pocketsphinx/test/data/goforward.raw"_s));
    }

    SoundServer sound; // the program finds it through the environment, so it comes first
    HttpServer model;
    Program quorin;
    const QString folder = quorin.home() + u"/.local/share/Quorin"_s;
    Fingers fingers;
    ServerProcess editor;
    QByteArray printed;
    std::stop_source killExtension;
    std::optional<Task<ProcessResult>> extension;
};

TEST_F(ExtensionTest, TheDocumentedCommandsRegisterSwitchCompleteAndReceiveADictation)
{
    speak();
    fingers.release();
    ASSERT_TRUE(waitUntil([&] { return extension->isReady(); })) << printed.toStdString();
    for (const char* answer : {R"("status":"ok")", R"("ok":true)", R"("active_provider":"apple_intelligence")",
                               R"("active_provider":"ollama")", R"("ollama_models":["llama3.2"])",
                               R"({"text":"return a","type":"chunk"}{"text":" + b","type":"chunk"}{"type":"done"})",
                               R"json({"text":"forward(10)","type":"voice_result"})json"})
        EXPECT_THAT(printed.toStdString(), HasSubstr(answer));

    EXPECT_NE(QGuiApplication::clipboard()->text(), u"forward(10)"_s);
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    const QJsonArray audit = Json::parse(readFile(folder + u"/mobile-companion/audit.json"_s)).toArray();
    EXPECT_EQ(audit.last()[u"endpoint"].toString(), u"GET /ext/voice/poll"_s);
}

TEST_F(ExtensionTest, WhatIsDictatedForAKilledExtensionIsPasted)
{
    speak();
    killExtension.request_stop();
    ASSERT_TRUE(waitUntil([&] { return extension->isReady(); }));
    fingers.release();
    EXPECT_TRUE(waitUntil([] { return QGuiApplication::clipboard()->text() == u"forward(10)"_s; }));
}
