/*
 * Runs the shell commands from the documentation next to the program, as an editor extension
 * would, and checks who receives a dictated sentence. SetUp waits for the program's port, opens
 * the editor window and starts the commands, which then run in the background while the test
 * speaks. If they're still there at the end, they get the text, and if they have died, it's pasted
 * as usual.
 */
#include "e2e/Dictating.h"
#include "support/ServerProcess.h"

#include <csignal>
#include <gmock/gmock.h>
#include <QClipboard>
#include <QGuiApplication>
#include <QJsonArray>
#include <QRegularExpression>

using testing::HasSubstr;

/// Runs the commands from docs/companion.md like an extension, and has a terminal that claims to be the editor.
class ExtensionTest : public Dictating
{
protected:
    void SetUp() override
    {
        Dictating::SetUp();
        // A connection is tried again until it succeeds, because the commands would fail if they
        // ran before the program listens.
        ASSERT_TRUE(waitUntil([&] {
            QTcpSocket probe;
            probe.connectToHost(QHostAddress::LocalHost, quorin.port());
            return probe.waitForConnected();
        }));
        // The class makes the program take this terminal for an editor. It only sleeps, so it
        // stays open and in front during the test.
        editor.launch(u"xterm"_s, {u"-name"_s, u"code"_s, u"-class"_s, u"Code"_s, u"-e"_s, u"sleep"_s, u"600"_s});
        frontmost([](const Application& application) { return application.kind == ApplicationKind::editor; });
        extension = runProcess(documentedCommands(), {.onLine = [this](const QByteArray& line) { printed += line; }},
                               killExtension.get_token());
        // This line ends the answer to the chat request. After it, the commands go on to wait for
        // speech.
        ASSERT_TRUE(waitUntil([&] { return printed.contains(R"({"type":"done"})"); })) << printed.toStdString();
    }

    // Runs even if SetUp failed, so there may be no extension yet. The wait is needed because the
    // callback for each line writes to a member of this object, which is about to go away.
    void TearDown() override
    {
        killExtension.request_stop();
        EXPECT_TRUE(waitUntil([&] { return !extension || extension->isReady(); }));
    }

    // Joins the documentation's sh blocks in their order into one script, so that later blocks can
    // build on earlier ones. The pattern stops at the nearest closing fence, or it would swallow
    // the prose between two blocks.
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

    ServerProcess editor;
    QByteArray printed;
    std::stop_source killExtension;
    std::optional<Task<ProcessResult>> extension;
};

TEST_F(ExtensionTest, RunsTheDocumentedCommands)
{
    speak();
    fingers.release();
    // The commands end by themselves after they have received the spoken text.
    ASSERT_TRUE(waitUntil([&] { return extension->isReady(); })) << printed.toStdString();
    // The lines were joined without breaks, which is why a chunk and the end of the answer stand
    // side by side.
    for (const char* answer : {R"("status":"ok")", R"("ok":true)", R"("ollama_models":["llama3.2"])",
                               R"({"text":"Go forward ten meters.","type":"chunk"}{"type":"done"})",
                               R"({"text":"Go forward ten meters.","type":"voice_result"})"})
        EXPECT_THAT(printed.toStdString(), HasSubstr(answer));

    // The extension has taken the text, so the program mustn't paste it as well.
    EXPECT_NE(QGuiApplication::clipboard()->text(), u"Go forward ten meters."_s);
    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    EXPECT_EQ(quorin.exitCode(), 0);
    const QJsonArray audit =
        Json::parse(readFile(quorin.home() + u"/.local/share/Quorin/mobile-companion/audit.json"_s)).toArray();
    EXPECT_EQ(audit.last()[u"endpoint"].toString(), u"GET /ext/voice/poll"_s);
}

TEST_F(ExtensionTest, PastesTheTextIfTheExtensionDies)
{
    speak();
    killExtension.request_stop();
    // The extension has to be gone before the keys are released, because the text is delivered
    // after that. With nobody left to fetch it, it has to reach the clipboard.
    ASSERT_TRUE(waitUntil([&] { return extension->isReady(); }));
    fingers.release();
    EXPECT_TRUE(waitUntil([] { return QGuiApplication::clipboard()->text() == u"Go forward ten meters."_s; }));
}
