/*
 * Runs the generator from a JSON job to the files on disk, with a local HTTP server in the role of
 * Ollama. The server's handler records each prompt and picks an answer by the words in it, and
 * requests for a script take theirs from the replies given to run(). Afterwards, run() loads the
 * result.json that the generator has left in the job's folder, so a test can check status, result,
 * prompts and files together. The folder lasts for a whole test, so each run finds what the
 * previous ones have written. A few tests pass a scripted model instead of using the server.
 */
#include "ai/backends/ollama/OllamaService.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/process/Process.h"
#include "codegen/headless/HeadlessCodeGenerator.h"
#include "codegen/ScriptedGeneration.h"
#include "generators/Stacks.h"
#include "support/Await.h"
#include "support/HttpServer.h"

#include <gmock/gmock.h>
#include <QStandardPaths>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::AllOf;
using testing::HasSubstr;

namespace {
// Has no line break at its end, unlike the generated file. script() removes that one before the
// two are compared.
const QString good =
    u"#!/bin/bash\nset -e\nmain() {\n    if [ -n \"$1\" ]; then\n        echo \"hello $1\"\n    fi\n}\n"
    u"main \"$@\""_s;
// Without its fi, the if block stays open, and Bash reports a syntax error.
const QString broken = QString(good).remove(u"    fi\n"_s);
const QString refusal = u"I'm sorry, but I can't help with that request."_s;

/// A job for a model that chooses its answers by words in the prompt.
struct WholeRunTest : testing::Test
{
    HttpServer server;
    QTemporaryDir folder;
    std::deque<QString> scripts; ///< in turn, for each request for the script. The last one is repeated
    // Holds the prompts of the latest run only, as run() clears it.
    QStringList prompts;
    QJsonObject result;
    std::function<void()> beforeReadme = [] {}; ///< called once the script has been written

    WholeRunTest()
    {
        // Offers the model that run() asks for.
        server.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        server.answer("/api/generate", [this](const HttpServer::Request& request) {
            const QString prompt = Json::parseObject(request.body)[u"prompt"].toString();
            prompts << prompt;
            QString answer = answerTo(prompt);
            // A ✂ at the end of a reply marks it as cut off, which Ollama reports with the reason
            // "length". This must be determined before the frame is built, because remove()
            // changes the answer itself.
            const QString reason = answer.endsWith(u'✂') ? u"length"_s : u"stop"_s;
            const QJsonObject frame{
                {u"response"_s, answer.remove(u'✂')}, {u"done"_s, true}, {u"done_reason"_s, reason}};
            // Ollama sends one JSON object per line, so the line break belongs to the frame.
            return Json::compact(frame) + '\n';
        });
    }

    QString answerTo(const QString& prompt)
    {
        // Answered separately, so that the analysis doesn't use up a reply meant for the script.
        if (prompt.startsWith(u"You are analyzing requirements"))
            return u"Print hello."_s;
        // The generator is waiting for this answer, so the function can change files or start
        // another run in the middle of the current one.
        if (prompt.contains(u"README"))
            beforeReadme();
        // Repeats the rest of the line after the first "Purpose: ", so the README depends on the
        // job.
        if (prompt.contains(u"README"))
            return u"# Hello\n\n"_s + prompt.section(u"Purpose: "_s, 1).section(u'\n', 0, 0);
        const QString script = scripts.front();
        // The last reply stays in the queue. With {broken}, each attempt gets the broken script
        // again, while {broken, good} gives the good one from the second attempt on.
        if (scripts.size() > 1)
            scripts.pop_front();
        return script;
    }

    /// Returns true if the exit status is 0.
    bool run(const QByteArray& job, std::deque<QString> replies)
    {
        scripts = std::move(replies);
        prompts.clear();
        const auto service = std::make_shared<OllamaService>(server.url(), u"llama3.2"_s);
        const bool succeeded = await(HeadlessCodeGenerator::run(job, folder.path(), service, stacksFor));
        const QString id = Json::parseObject(job)[u"testId"].toString();
        // The result is in a folder named after the job's testId. It is read after failures too,
        // since they are reported there.
        result = Json::parseObject(readFile(folder.filePath(id + u"/result.json"_s)));
        return succeeded;
    }
    // Sends the same job each time, so a second call in a test repeats the request instead of
    // making a new one.
    bool runBash(std::deque<QString> replies)
    {
        return run(R"({"testId": "hello", "appName": "Hello", "problemSolving": "Greet", "scriptLanguage": "bash"})",
                   std::move(replies));
    }
    /// The script without the line break at its end.
    QString script() const { return QString::fromUtf8(readFile(folder.filePath(u"hello/hello.sh"_s))).chopped(1); }
};
} // namespace

TEST_F(WholeRunTest, GeneratesAndRepairsScripts)
{
    // The start of the line with echo. The truncated reply ends 10 characters later, after eight
    // spaces and "ec", and the continuation begins with the whole line again. The overlap must not
    // appear twice in the script.
    const qsizetype half = good.indexOf(u"        echo");
    const struct
    {
        const char* what;
        std::deque<QString> replies;
        bool succeeds;
        QString script;
        int errorsFixed;
    } cases[] = {
        {"correct the first time", {good}, true, good, 0},
        {"repaired", {broken, good}, true, good, 1},
        {"never correct", {broken}, false, broken, 0},
        {"truncated mid-word, then continued", {good.first(half + 10) + u'✂', good.sliced(half)}, true, good, 0},
        {"refused at first", {refusal, good}, true, good, 0},
        {"refused repair", {broken, refusal}, false, broken, 0},
        {"incomplete repair", {broken, u"# The rest stays the same\necho \"hello $1\""_s}, false, broken, 0},
    };
    // A refusal or a fragment in place of a repair must not replace the script, so the broken one
    // remains in those cases.
    for (const auto& [what, replies, succeeds, expected, errorsFixed] : cases) {
        SCOPED_TRACE(what);
        EXPECT_EQ(runBash(replies), succeeds);
        EXPECT_EQ(script().toStdString(), expected.toStdString());
        // This is true even for a script that never passes its check, because the file was
        // created. Only buildSuccess tells whether it is correct.
        EXPECT_EQ(result[u"success"], true);
        EXPECT_EQ(result[u"buildSuccess"], succeeds);
        EXPECT_EQ(result[u"buildErrors"].toArray().isEmpty(), succeeds);
        EXPECT_EQ(result[u"errorsFixed"], errorsFixed);
        EXPECT_EQ(result[u"filesCreated"], 1);
    }
}

TEST_F(WholeRunTest, IncludesTheProblemInRetryPrompts)
{
    // Bash accepts this script, but the comment stands where code seems to be left out, which has
    // to lead to another request.
    const QString doubtful = QString(good).replace(u"main \"$@"_s, u"# The greeting goes here\n\nmain \"$@"_s);
    EXPECT_TRUE(runBash({doubtful, good}));
    // Only the second prompt can quote the comment, as the first is sent before there is a script.
    EXPECT_EQ(prompts.filter(u"\"# The greeting goes here\""_s).size(), 1);
}

TEST_F(WholeRunTest, NeverReplacesEditedFiles)
{
    const QDir hello(folder.filePath(u"hello"_s));
    // Written before the first run, so these files can't be the generator's own.
    for (const QString& name : {u"README.md"_s, u"result.json"_s})
        writeFile(hello.filePath(name), "mine");
    // Each version has a different text, so the test can tell which run wrote the script.
    const auto version = [](int number) { return QString(good).replace(u"hello"_s, u"hello %1"_s.arg(number)); };
    runBash({version(1)});
    runBash({version(2)});
    // The second run could replace the first script without a backup, as nobody had changed it.
    // From here on, the file has content that must be kept.
    writeFile(hello.filePath(u"hello.sh"_s), "edited");
    runBash({version(3)});

    EXPECT_EQ(script(), version(3));
    EXPECT_EQ(readFile(hello.filePath(u"hello.sh.old"_s)), "edited");
    EXPECT_EQ(readFile(hello.filePath(u"README.md"_s)), "mine");
    EXPECT_EQ(readFile(hello.filePath(u"result 2.json"_s)), "mine");
    // The exact count also catches needless backups, such as one of version 1.
    EXPECT_EQ(hello.entryList(QDir::Files).size(), 6) << hello.entryList().join(u' ').toStdString();
}

TEST_F(WholeRunTest, KeepsEditsMadeDuringARun)
{
    const QString path = folder.filePath(u"hello/hello.sh"_s);
    // Adds a line to the script after the first run has written it, but before that run ends. The
    // generator must not take the edited file for its own.
    beforeReadme = [&] { writeFile(path, "# mine\n" + readFile(path)); };
    runBash({good});
    // Otherwise the second run's script would be edited as well.
    beforeReadme = [] {};
    runBash({good});
    EXPECT_EQ(script(), good);
    EXPECT_THAT(readFile(folder.filePath(u"hello/hello.sh.old"_s)).toStdString(), testing::StartsWith("# mine\n"));
}

TEST_F(WholeRunTest, RefusesASecondRunInTheSameFolder)
{
    const QByteArray job = R"({"testId": "hello", "appName": "Hello", "problemSolving": "Also sing"})";
    int refused = 0;
    // The second run starts while the first is waiting for its README. It has its own model, so it
    // doesn't take replies from the first one's queue.
    beforeReadme = [&] {
        try {
            await(HeadlessCodeGenerator::run(job, folder.path(), says({good}), stacksFor));
        } catch (const Error& error) {
            EXPECT_THAT(error.what(), HasSubstr("still changing"));
            ++refused;
        }
    };
    EXPECT_TRUE(runBash({good}));
    // Fails as well if the second run was never attempted or wasn't refused.
    EXPECT_EQ(refused, 1);
    // The refused request must leave no trace among the orders.
    EXPECT_EQ(result[u"orders"].toArray(), QJsonArray{u"Greet"_s});
    beforeReadme = [] {};
    // The same job is accepted once the first run has ended. It names no language, so this comes
    // from the earlier run.
    EXPECT_TRUE(run(job, {good}));
}

TEST_F(WholeRunTest, ReportsTheNewNamesOfReplacedFiles)
{
    // Returns what a run prints. Without a purpose, it repeats the request to greet, which matters
    // for the messages below.
    const auto lastWords = [&](const QString& reply, const QByteArray& purpose = "Greet") {
        testing::internal::CaptureStdout();
        run(R"({"testId": "hello", "appName": "Hello", "scriptLanguage": "bash", "problemSolving": ")" + purpose +
                "\"}",
            {reply});
        return testing::internal::GetCapturedStdout();
    };
    const QString path = folder.filePath(u"hello/hello.sh"_s);
    writeFile(path, "somebody else's");
    // No run has taken place yet, so the file belongs to somebody else and isn't called the user's
    // version.
    EXPECT_THAT(lastWords(good),
                HasSubstr("hello.sh is new. The file that was there before is now called hello.sh.old."));
    writeFile(path, "edited");
    // The same request again, so the script is written anew and the edits are only in the backup.
    // As hello.sh.old is taken, the backup gets the number 2.
    EXPECT_THAT(
        lastWords(good + u" # new"_s),
        HasSubstr("hello.sh has a new version without your changes. Your version is now called hello.sh 2.old."));
    writeFile(path, "edited");
    EXPECT_THAT(lastWords(good, "Also sing"),
                HasSubstr("hello.sh is new. The file that was there before is now called hello.sh 3.old."))
        << "the model has changed the edited version";
}

TEST_F(WholeRunTest, BacksUpThePreviousScript)
{
    const QDir hello(folder.filePath(u"hello"_s));
    const QString french = QString(good).replace(u"hello"_s, u"salut"_s);
    runBash({good});
    // Both runs make the same new request. The first leaves a broken script behind, and the second
    // replaces it.
    for (const QString& reply : {broken, french}) // the second attempt replaces its own file
        run(R"({"testId": "hello", "appName": "Hello", "problemSolving": "Now in French", "scriptLanguage": "bash"})",
            {reply});
    EXPECT_EQ(script(), french);
    // The backup must be the script from before the new request, not the failed attempt. The line
    // break is the one that generated files end with.
    EXPECT_EQ(readFile(hello.filePath(u"hello.sh.old"_s)), good.toUtf8() + '\n');
    EXPECT_FALSE(hello.exists(u"hello.sh 2.old"_s) || hello.exists(u"README.md.old"_s));
}

TEST_F(WholeRunTest, LaterRequestsChangeTheExistingScript)
{
    const QByteArray job =
        R"({"testId": "hello", "appName": "Hello", "problemSolving": "%1", "scriptLanguage": "bash"})";
    // Returns how many prompts tell the model about the existing script. 0 means that it was
    // written from scratch.
    const auto request = [&](const char* purpose, const std::deque<QString>& replies) {
        EXPECT_TRUE(run(QByteArray(job).replace("%1", purpose), replies)) << purpose;
        return prompts.filter(u"People already use hello.sh"_s).size();
    };
    const QString dated = QString(good).replace(u"main \"$@\""_s, u"date\nmain \"$@\""_s);
    const QString date = u"#!/bin/bash\nset -e\ndate --iso-8601"_s;
    EXPECT_EQ(request("Greet", {good}), 0);
    EXPECT_EQ(request("Greet", {good}), 0) << "should repeat the first request";
    EXPECT_EQ(request("Also print the date", {dated}), 2) << "also in the prompt for the requirements";
    EXPECT_EQ(script(), dated);
    // The model has to see both the earlier request and the whole script, or it couldn't keep what
    // people already use.
    EXPECT_THAT(prompts.filter(u"People already use"_s).first().toStdString(),
                AllOf(HasSubstr("\n- Greet\n"), HasSubstr(good.toStdString())));
    EXPECT_EQ(request("Only the date", {date}), 2) << "the new script may be shorter";
    EXPECT_EQ(script(), date);
    // Neither a refusal nor instructions with a fragment may replace the working script. Such runs
    // fail and leave the file as it is.
    for (const QString& reply : {refusal, u"Add this at the end:\n```bash\necho bye\n```"_s}) {
        EXPECT_FALSE(run(QByteArray(job).replace("%1", "Greet nicely"), {reply}));
        EXPECT_EQ(script(), date);
    }
    // The next prompt must show the file as it is now, with the manual edit, instead of the last
    // generated script.
    writeFile(folder.filePath(u"hello/hello.sh"_s), "mine");
    EXPECT_EQ(request("Greet again", {good}), 2);
    EXPECT_THAT(prompts.filter(u"People already use"_s).first().toStdString(), HasSubstr("\nmine\n"));

    // A change of language gives the script a new file name, but the model still gets the Bash
    // script to work from.
    EXPECT_TRUE(run(R"({"testId": "hello", "scriptLanguage": "python", "problemSolving": "In Python"})",
                    {u"import sys\nprint(sys.argv[1:])"_s}));
    EXPECT_THAT(prompts.filter(u"People already use hello.sh"_s).last().toStdString(),
                AllOf(HasSubstr(good.toStdString()), HasSubstr("hello.py")));
}

TEST_F(WholeRunTest, ReusesSettingsFromEarlierJobs)
{
    const QString python = u"#!/usr/bin/env python3\nimport sys\n\nprint(\"hello\", sys.argv[1:])"_s;
    EXPECT_TRUE(run(R"({"testId": "hello", "appName": "Hello", "problemSolving": "Greet", "scriptLanguage": "python"})",
                    {python}));
    // This job names neither the app nor the language, so both have to come from the first one.
    EXPECT_TRUE(run(R"({"testId": "hello", "problemSolving": "Louder"})", {python + u"  # loud"_s}));
    EXPECT_THAT(readFile(folder.filePath(u"hello/hello.py"_s)).toStdString(), HasSubstr("loud"));
    EXPECT_EQ(result[u"settings"], (QJsonObject{{u"appName"_s, u"Hello"_s}, {u"scriptLanguage"_s, u"python"_s}}));

    // No earlier run has this testId, so there are no settings to reuse. The error points to the
    // likely typing mistake.
    EXPECT_FALSE(run(R"({"testId": "helo", "problemSolving": "Louder"})", {good}));
    EXPECT_THAT(result[u"error"].toString().toStdString(), HasSubstr("correct the testId"));
}

TEST_F(WholeRunTest, RecognizesTheLanguageInARequest)
{
    const QString python = u"#!/usr/bin/env python3\nimport sys\n\nprint(\"hello\", sys.argv[1:])"_s;
    // The language is only named in the request's text, not in a field of its own.
    EXPECT_TRUE(run(R"({"testId": "hello", "appName": "Hello", "problemSolving": "Greet, in Python"})", {python}));
    EXPECT_TRUE(run(R"({"testId": "hello", "problemSolving": "Make it a Bash script"})", {good}));
    // Here, Python describes the files to greet and not the script, which has to stay in Bash.
    EXPECT_TRUE(run(R"({"testId": "hello", "problemSolving": "Also greet all Python files"})", {good}));
    EXPECT_EQ(script(), good);
    // The first run's hello.py is still in the folder beside the Bash script, so it has to be
    // backed up before it is replaced.
    EXPECT_TRUE(run(R"({"testId": "hello", "problemSolving": "Back in Python"})", {python + u"  # again"_s}));
    EXPECT_EQ(readFile(folder.filePath(u"hello/hello.py.old"_s)), python.toUtf8() + '\n')
        << "should keep the first version";
}

TEST_F(WholeRunTest, ReportsBuildFailures)
{
    // The path is relative, so the tests depend on the directory they are started in.
    const QByteArray job = readFile(u"examples/c.json"_s);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(run(job, {u"#include <stdio.h>\n\nint main(void)\n{\n    return nothing;\n}"_s}));
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("still has errors"));
    EXPECT_EQ(result[u"buildSuccess"], false);
    EXPECT_THAT(result[u"buildErrors"].toArray().first().toString().toStdString(), HasSubstr("line_count.c:5"));

    // Only the linker notices this error.
    EXPECT_FALSE(
        run(job, {u"#include <stdio.h>\n\nint missing(void);\nint main(void)\n{\n    return missing();\n}"_s}));
    EXPECT_EQ(result[u"buildSuccess"], false);
    EXPECT_THAT(result[u"buildErrors"].toArray().first().toString().toStdString(), HasSubstr("missing"));
}

TEST_F(WholeRunTest, RebuildsOnlyAfterChanges)
{
    const auto version = [](int number) { return u"#!/bin/bash\nmain() {\n  echo %1\n}\nmain"_s.arg(number); };
    // Each pair holds the number of failed checks and the number of checks expected in total,
    // which includes the final successful one: 5 failures need 6 checks. With 0 failures, a single
    // check must do.
    for (const auto& [failures, checks] : {std::pair(0, 1), {1, 2}, {5, 6}}) {
        const auto stack = std::make_shared<ScriptedStack>();
        stack->sources[u"README.md"_s] = FixedText{u"# Hello"_s};
        stack->results.assign(failures, {BuildResult::Outcome::failed});
        // The script contains the number of checks so far, so each repair differs from the script
        // that has just failed.
        const auto model = std::make_shared<ScriptedModel>([&] { return AIReply{version(stack->checks)}; });
        EXPECT_TRUE(await(HeadlessCodeGenerator::run(R"({"testId": "hello", "appName": "Hello"})", folder.path(), model,
                                                     [&](auto) { return Stacks{stack}; })));
        EXPECT_EQ(stack->checks, checks);
    }
}

TEST_F(WholeRunTest, CreatesNoScriptAfterRefusals)
{
    // The refusal is repeated for each attempt, so there is never a script to write. Unlike a
    // script with errors, this makes success false.
    EXPECT_FALSE(runBash({refusal}));
    EXPECT_EQ(result[u"success"], false);
    EXPECT_EQ(result[u"filesFailed"], 1);
    EXPECT_FALSE(QFile::exists(folder.filePath(u"hello/hello.sh"_s)));
}

TEST_F(WholeRunTest, StopsIfTheModelDisconnects)
{
    server.on("/api/generate").breakOff(); // after the first answer
    EXPECT_FALSE(runBash({good}));
    EXPECT_EQ(result[u"success"], false);
    // A missing error would be read as an empty string, so this demands a message.
    EXPECT_NE(result[u"error"].toString(), QString());
}

TEST_F(WholeRunTest, ReportsInvalidJobs)
{
    EXPECT_FALSE(run(R"({"testId": "hello", "appName": "Hello", "scriptLanguage": "cobol"})", {good}));
    EXPECT_THAT(result[u"error"].toString().toStdString(), HasSubstr("cobol"));
    EXPECT_FALSE(run(R"({"testId": "misspelled", "problemSolving": "Also greet cats"})", {good}));
    EXPECT_THAT(result[u"error"].toString().toStdString(), HasSubstr("correct the testId"));
    // run() clears the prompts, so this is about the second job: it must be rejected before the
    // model is asked anything.
    EXPECT_TRUE(prompts.isEmpty());
}

TEST_F(WholeRunTest, CreatesRunnableProgramsInEveryLanguage)
{
    const struct
    {
        QString example;
        QString tool; ///< the tool may be missing on this computer
        QString script;
    } cases[] = {
        {u"bash"_s, u"bash"_s, u"#!/bin/bash\nset -e\necho \"hello from here\""_s},
        {u"c"_s, u"cc"_s,
         u"#include <stdio.h>\n\nint main(void)\n{\n    puts(\"hello from here\");\n    return 0;\n}"_s},
        {u"cpp"_s, u"c++"_s,
         u"#include <iostream>\n\nint main()\n{\n    std::cout << \"hello from here\" << std::endl;\n    return 0;\n}"_s},
        {u"javascript"_s, u"node"_s, u"#!/usr/bin/env node\n'use strict';\n\nconsole.log('hello from here');"_s},
        {u"perl"_s, u"perl"_s, u"#!/usr/bin/env perl\nuse strict;\nuse warnings;\n\nprint \"hello from here\\n\";"_s},
        {u"python"_s, u"python3"_s,
         u"#!/usr/bin/env python3\nimport sys\n\n\ndef main(arguments):\n    print(\"hello from here\")\n\n\n"
         u"if __name__ == \"__main__\":\n    main(sys.argv[1:])"_s},
        {u"ruby"_s, u"ruby"_s, u"#!/usr/bin/env ruby\n\nputs \"hello from here\""_s},
    };
    for (const auto& [example, tool, script] : cases) {
        SCOPED_TRACE(example.toStdString());
        // Languages whose tool isn't installed are passed over, so the test covers only what this
        // computer can run.
        if (QStandardPaths::findExecutable(tool).isEmpty())
            continue;
        EXPECT_TRUE(run(readFile(u"examples/%1.json"_s.arg(example)), {script}));
        QStringList created = result[u"createdFilePaths"].toVariant().toStringList();
        // Without the README, the last path has to be the one that can be started. For C and C++,
        // this means the compiled program and not its source.
        created.removeIf([](const QString& path) { return path.endsWith(u"README.md"); });
        ASSERT_FALSE(created.isEmpty());
        // Started directly and not through an interpreter, so this also checks that scripts are
        // executable and begin with a usable #! line.
        EXPECT_EQ(await(runProcess({.program = created.last()})).output, "hello from here\n");
    }
}

TEST_F(WholeRunTest, SkipsChecksIfToolsAreMissing)
{
    // osacompile belongs to macOS. Where it exists, the script would be checked, and there would
    // be no warning to test.
    if (!QStandardPaths::findExecutable(u"osacompile"_s).isEmpty())
        GTEST_SKIP() << "osacompile is installed here";
    EXPECT_TRUE(run(readFile(u"examples/applescript.json"_s),
                    {u"-- Quiet Evening\ntell application \"Finder\"\n    activate\nend tell"_s}));
    // The field must be absent and not false, because an unchecked script hasn't failed.
    EXPECT_FALSE(result.contains(u"buildSuccess"_s));
    EXPECT_THAT(result[u"warningMessage"].toString().toStdString(), HasSubstr("osacompile"));
    EXPECT_EQ(result[u"createdFilePaths"].toArray().size(), 2) << "should only list the script and its README";
}
