/*
 * Runs short commands to their end and checks what runProcess() reports about them: exit status,
 * output, errors, failed starts, time limits and cancellation. run() passes a line of text to the
 * shell and waits for the result, while tests of arguments and failed starts build the
 * ProcessCommand themselves. Scripts print the ID of a process that should survive or end, and
 * isAlive() then looks it up.
 */
#include "base/process/Process.h"
#include "ProcessAlive.h"
#include "support/Await.h"

#include <csignal>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>
#include <QThread>
#include <unistd.h>

using namespace Qt::StringLiterals;
using End = ProcessResult::End;

namespace {
ProcessResult run(const QString& text, ProcessOptions options = {}, std::stop_token stop = {})
{
    return await(runProcess(ProcessCommand::shell(text), std::move(options), stop));
}
} // namespace

TEST(ProcessTest, ReportsExitStatusAndOutput)
{
    struct Case
    {
        QString text;
        End end;
        int status;
        QByteArray output;
        QByteArray errors;
    };
    // The status is the exit code or, after a signal, the signal's number. The last case ends only
    // because cat finds its input empty, so a program mustn't be left waiting for input that
    // nobody gives.
    const Case cases[] = {
        {u"printf out; printf err >&2"_s, End::exited, 0, "out", "err"},
        {u"echo partly; exit 3"_s, End::exited, 3, "partly\n", ""},
        {u"kill -9 $$"_s, End::signaled, SIGKILL, "", ""},
        {u"cat"_s, End::exited, 0, "", ""},
    };
    for (const Case& expected : cases) {
        const ProcessResult result = run(expected.text);
        EXPECT_EQ(result.end, expected.end) << expected.text.toStdString();
        EXPECT_EQ(result.status, expected.status) << expected.text.toStdString();
        EXPECT_EQ(result.output, expected.output);
        EXPECT_EQ(result.errors, expected.errors);
        EXPECT_EQ(result.succeeded(), expected.status == 0);
    }
}

TEST(ProcessTest, LeavesBackgroundProcessesRunning)
{
    // The shell exits at once, but sleep still holds the output pipe open. Waiting for the end of
    // the output would take 1000 seconds.
    const ProcessResult result = run(u"sleep 1000 & echo $!"_s);
    EXPECT_TRUE(isAlive(result.output));
    EXPECT_EQ(::kill(result.output.trimmed().toInt(), SIGKILL), 0);
}

TEST(ProcessTest, ReportsProgramsThatCannotStart)
{
    const QTemporaryDir folder;
    // The file is written without the permission to execute it, so it's found but can't be
    // started.
    writeFile(folder.filePath(u"data"_s), "no program");
    // In the last case, the program exists and the folder doesn't, so the message has to name the
    // folder.
    const std::pair<ProcessCommand, const char*> cases[] = {
        {{u"no-such-tool"_s}, "no-such-tool: No such file or directory"},
        {{folder.filePath(u"data"_s)}, "data: Permission denied"},
        {{.program = u"true"_s, .folder = u"/no/folder"_s}, "/no/folder: No such file or directory"},
    };
    for (const auto& [command, message] : cases) {
        try {
            await(runProcess(command, {.input = "text"}));
            ADD_FAILURE() << message;
        } catch (const ProcessError& error) {
            EXPECT_TRUE(error.message().endsWith(QLatin1String(message))) << error.what();
        }
    }
}

TEST(ProcessTest, PassesArgumentsEnvironmentAndInputUnchanged)
{
    const QTemporaryDir folder;
    // Prints a bar after each value, so the empty argument shows up as two bars in a row. The sh
    // that follows the script becomes $0 and isn't printed. $HOME is there to show that the given
    // variables are added to the environment and don't replace it.
    const QString script = u"printf '%s|' \"$@\" \"$PWD\" \"$NAME\" \"$HOME\"; cat"_s;
    const ProcessCommand command{.program = u"sh"_s,
                                 .arguments = {u"-c"_s, script, u"sh"_s, u"a b"_s, u"$(id)"_s, u""_s},
                                 .folder = folder.path(),
                                 .environment = {{u"NAME"_s, u"ä"_s}}};
    // One MiB is more than a pipe holds by default. Input and output have to be handled side by
    // side, or both processes would wait for each other.
    const QByteArray input(1 << 20, 'x');
    const ProcessResult result = await(runProcess(command, {.input = input}));
    const QString expected = u"a b|$(id)||%1|ä|%2|"_s.arg(folder.path(), QDir::homePath());
    EXPECT_EQ(result.output, expected.toUtf8() + input);
    // This program closes its input without reading it. The write that fails as a result mustn't
    // make the run fail.
    EXPECT_TRUE(run(u"exec <&-; sleep 0.1"_s, {.input = input}).succeeded());
}

TEST(ProcessTest, ReadsOutputAndErrorsContinuously)
{
    QByteArrayList lines;
    const auto collect = [&](const QByteArray& line) { lines += line; };
    const QString text = u"for i in 1 2 3; do echo out $i; echo err $i >&2; done; printf last"_s;
    // The exact order can be expected because merged errors share the pipe with the output. The
    // last line reaches onLine even without a line ending.
    EXPECT_EQ(run(text, {.mergesErrors = true, .onLine = collect}).output,
              "out 1\nerr 1\nout 2\nerr 2\nout 3\nerr 3\nlast");
    EXPECT_EQ(lines, QByteArrayList({"out 1", "err 1", "out 2", "err 2", "out 3", "err 3", "last"}));

    // The output exceeds the limit and is cut off there, but it still has to be read to its end.
    // Otherwise head would block, and seq would never run.
    const ProcessResult large = run(u"head -c 70M /dev/zero; seq 200000 >&2"_s);
    EXPECT_EQ(large.output.size(), processOutputLimit);
    EXPECT_TRUE(large.errors.endsWith("\n200000\n"));
}

TEST(ProcessTest, TerminatesAllChildProcessesWhenCanceled)
{
    std::stop_source stop;
    // The first line is the ID of the background process, so the stop comes when that process is
    // sure to exist.
    const auto stopAtFirstLine = [&](const QByteArray&) { stop.request_stop(); };
    const ProcessResult stopped = run(u"sleep 1000 & echo $!; wait"_s, {.onLine = stopAtFirstLine}, stop.get_token());
    EXPECT_EQ(stopped.end, End::stopped);
    while (isAlive(stopped.output)) // goes on forever if the process wasn't ended
        QThread::msleep(5);
    EXPECT_EQ(run(u"echo no"_s, {}, stop.get_token()).output, "");

    // The inner shell ignores TERM, so it takes a signal that can't be ignored to end it after the
    // time limit.
    const QString stubborn = u"sh -c 'trap \"\" TERM; echo $$; while :; do sleep 1; done' & wait"_s;
    const ProcessResult late = run(stubborn, {.limit = 1s});
    EXPECT_EQ(late.end, End::timedOut);
    while (isAlive(late.output))
        QThread::msleep(5);
}

TEST(ProcessTest, DoesNotLeakFileDescriptors)
{
    // Opened without O_CLOEXEC, so children would inherit it unless runProcess() prevents that.
    const int inheritable = ::open("/dev/null", O_RDONLY);
    const auto openFiles = [] { return QDir(u"/proc/self/fd"_s).entryList(QDir::Files | QDir::System).size(); };
    // The first run may open descriptors that are kept for later ones, so the count is taken after
    // it.
    run(u"true"_s);
    const auto before = openFiles();
    // Besides the three standard streams, ls sees the descriptor 3 with which it reads the folder.
    EXPECT_EQ(run(u"ls /proc/self/fd"_s).output, "0\n1\n2\n3\n");
    EXPECT_EQ(openFiles(), before);
    ::close(inheritable);
}
