/*
 * Examines running child processes: how much processor time they and their children have used,
 * whether messages wait for them unread, and which script an interpreter runs. Each test brings
 * its program into a known state through its input or signals, measures it, and then lets it end.
 */
#include "platform/linux/ProgramWork.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QTemporaryDir>
#include <signal.h>
#include <sys/socket.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

TEST(ProgramWorkTest, IncludesTheWorkOfChildProcesses)
{
    QProcess program;
    // The second shell works until it gets a line, and then waits for another one.
    program.start(u"sh"_s,
                  {u"-c"_s, u"sh -c 'while :; do :; done' & read line; kill $!; wait; echo idle; read line"_s});
    ASSERT_TRUE(program.waitForStarted());
    // The first shell only waits for a line, so this much work has to come from its child.
    EXPECT_TRUE(waitUntil([&] { return workOf(program.processId()) > 100ms; }));
    // Makes the first shell kill its busy child, wait for its end and print a word. After that,
    // nothing is left to do, and the work must stay the same.
    program.write("\n");
    ASSERT_TRUE(program.waitForReadyRead());
    await(sleepFor(50ms));
    const auto before = workOf(program.processId());
    await(sleepFor(100ms));
    EXPECT_EQ(workOf(program.processId()), before);
    program.write("\n");
    program.waitForFinished();
}

TEST(ProgramWorkTest, KnowsWhetherAProgramReadsItsMessages)
{
    std::array<int, 2> ends{};
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends.data()), 0);
    QProcess program;
    // This runs in the child before cat starts, and makes one end of the socket its input.
    program.setChildProcessModifier([&] { dup2(ends[1], STDIN_FILENO); });
    program.start(u"cat"_s);
    ASSERT_TRUE(program.waitForStarted());
    // A stopped cat can't read, so what is written below stays in the socket. Being stopped with
    // nothing to read doesn't count as held up.
    kill(pid_t(program.processId()), SIGSTOP);
    EXPECT_EQ(isHeldUp(program.processId()), false);
    EXPECT_EQ(write(ends[0], "\n", 1), 1);
    EXPECT_EQ(isHeldUp(program.processId()), true);
    kill(pid_t(program.processId()), SIGCONT);
    EXPECT_TRUE(waitUntil([&] { return isHeldUp(program.processId()) == false; }));
    program.kill();
    program.waitForFinished();
    close(ends[0]);
    close(ends[1]);
}

TEST(ProgramWorkTest, KnowsWhichScriptAnInterpreterRuns)
{
    const QTemporaryDir folder;
    for (const auto& [name, isScript] :
         {std::pair(u"chat.py"_s, true), {u"chat.jar"_s, true}, {u"notes.txt"_s, false}}) {
        QFile file(folder.filePath(name));
        // The script prints a line when it runs and then waits, so the process still exists when
        // its script is looked up.
        ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write("echo; read line") && file.flush());
        QProcess program;
        program.setWorkingDirectory(folder.path());
        program.start(u"sh"_s, {u"-e"_s, name});
        ASSERT_TRUE(program.waitForReadyRead());
        EXPECT_EQ(QFileInfo(scriptOf(program.processId())).fileName(), isScript ? name : QString());
        program.write("\n");
        program.waitForFinished();
    }
}
