/*
 * Runs the built program with `--test-mode` as a child process, and judges it from the outside by
 * its exit status, its output, the requests that reach a fake model server, and the result file.
 * `start` launches it and `run` also waits for its end. One temporary folder is both its home and,
 * in most runs, its output folder, so a test prepares files there before the start and reads the
 * result after the end.
 */
#include "base/Files.h"
#include "base/Json.h"
#include "base/process/Process.h"
#include "support/Await.h"
#include "support/HttpServer.h"

#include <gmock/gmock.h>
#include <QCoreApplication>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;

namespace {
// GoogleTest creates this anew for each test, so no files or recorded requests carry over.
struct TestModeTest : testing::Test
{
    QTemporaryDir folder;
    HttpServer server;

    /// Runs the program like a service, without a screen, tray, or keyring.
    Task<ProcessResult> start(const QStringList& arguments, std::stop_token stop = {})
    {
        return runProcess({.program = QCoreApplication::applicationDirPath() + u"/../src/quorin"_s,
                           .arguments = QStringList(u"--test-mode"_s) + arguments,
                           .environment = {{u"HOME"_s, folder.path()},
                                           {u"DISPLAY"_s, u""_s},
                                           {u"DBUS_SESSION_BUS_ADDRESS"_s, u"unix:path=/nonexistent"_s}}},
                          {}, stop);
    }
    ProcessResult run(const QStringList& arguments) { return await(start(arguments)); }
    // The path fits jobs from examples/bash.json whose output folder is `folder`, so a test has to
    // pass both before it calls this.
    QJsonObject result() const { return Json::parseObject(readFile(folder.filePath(u"largest-files/result.json"_s))); }
};
} // namespace

TEST_F(TestModeTest, RunsAJobWithTheGivenModel)
{
    server.answer("/api/tags", R"({"models": [{"name": "coder"}]})");
    // In the raw string, `\n` and `\"` stay as they are. They are JSON escapes, and become line
    // breaks and quotes when the program parses the answer.
    server.answer(
        "/api/generate",
        R"({"response": "#!/bin/bash\n# Largest files\nset -e\ndu -a \"${1:-.}\" | sort -rn | head", "done": true})");
    const ProcessResult ended = run({u"--config"_s, u"examples/bash.json"_s, u"--output-dir"_s, folder.path(),
                                     u"--ollama-url"_s, server.url(), u"--ollama-model"_s, u"coder"_s});
    EXPECT_EQ(ended.status, 0) << ended.errors.constData();
    EXPECT_THAT(ended.output.toStdString(),
                AllOf(HasSubstr("Configuration: Bash\n"), HasSubstr("✓ Generated: largest_files.sh")));
    EXPECT_EQ(result()[u"buildSuccess"], true);
}

TEST_F(TestModeTest, BlocksForbiddenCloudModels)
{
    // The empty array allows no provider at all. The file has to be below `folder`, because that
    // is the program's HOME.
    writeFile(folder.filePath(u".local/share/Quorin/enterprise-config.plist"_s),
              "<plist><dict><key>allowedProviders</key><array/></dict></plist>");
    // The server runs on this computer, but `remote_host` marks the model as one that runs
    // elsewhere. Without it, this would be the local model of the first test.
    server.answer("/api/tags", R"({"models": [{"name": "coder", "remote_host": "https://ollama.com:443"}]})");
    const ProcessResult ended = run({u"--config"_s, u"examples/bash.json"_s, u"--output-dir"_s, folder.path(),
                                     u"--ollama-url"_s, server.url(), u"--ollama-model"_s, u"coder"_s});
    EXPECT_EQ(ended.status, 1);
    EXPECT_THAT(ended.errors.toStdString(), HasSubstr("your organization doesn't allow"));
    // Listing the models takes one request. A second one would mean that the program went on in
    // spite of the ban.
    EXPECT_EQ(server.requests().size(), 1);
}

TEST_F(TestModeTest, SendsNoPasswordToACloudModel)
{
    const QString job = folder.filePath(u"job.json"_s);
    writeFile(job, R"({"testId": "backup", "appName": "Backup", "scriptLanguage": "bash",
                       "problemSolving": "Back up the database. The password is Zebra7quilt!"})");
    server.answer("/api/tags", R"({"models": [{"name": "coder", "remote_host": "https://ollama.com:443"}]})");
    const ProcessResult ended = run({u"--config"_s, job, u"--output-dir"_s, folder.path(), u"--ollama-url"_s,
                                     server.url(), u"--ollama-model"_s, u"coder"_s});
    EXPECT_EQ(ended.status, 1);
    EXPECT_THAT(ended.output.toStdString(),
                AllOf(HasSubstr("Remove them, or use a model on this computer"), HasSubstr("Password: ")));
    // Looks at the bodies instead of counting requests, because the program may still ask which
    // models there are.
    for (const HttpServer::Request& request : server.requests())
        EXPECT_FALSE(request.body.contains("Zebra7quilt"));
}

TEST_F(TestModeTest, SavesAResultWhenCanceled)
{
    server.on("/api/generate"); // never answers
    std::stop_source stop;
    Task<ProcessResult> running = start(
        {u"--config"_s, u"examples/bash.json"_s, u"--output-dir"_s, folder.path(), u"--ollama-url"_s, server.url()},
        stop.get_token());
    // The program is in the middle of its work once four requests have arrived. This isn't an
    // ASSERT, which would leave the test at once and skip both the stop and the wait for the
    // program's end.
    EXPECT_TRUE(server.waitForRequests(4));
    stop.request_stop();
    await(std::move(running));
    // The file is read after the program has ended, so the program has to write it between the
    // stop and its exit.
    EXPECT_EQ(result()[u"error"], u"Cancelled by user"_s);
    EXPECT_EQ(result()[u"success"], false);
}

TEST_F(TestModeTest, ReportsInvalidArguments)
{
    // Each case is a run of its own: no job at all, an empty output folder, a job file that
    // doesn't exist, and an unknown option.
    const struct
    {
        QStringList arguments;
        const char* message;
    } cases[] = {
        {{}, "--config"},
        {{u"--config"_s, u"examples/bash.json"_s, u"--output-dir"_s, u""_s}, "--output-dir"},
        {{u"--config"_s, u"missing.json"_s, u"--output-dir"_s, folder.path()}, "missing.json: No such file"},
        {{u"--colour"_s}, "colour"},
    };
    for (const auto& [arguments, message] : cases) {
        const ProcessResult ended = run(arguments);
        EXPECT_EQ(ended.status, 1);
        // Joins both streams, so it doesn't matter which of them has the message.
        EXPECT_THAT((ended.output + ended.errors).toStdString(), HasSubstr(message));
    }
}
