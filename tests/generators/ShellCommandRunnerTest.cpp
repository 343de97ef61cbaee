/*
 * Runs real commands through ShellCommandRunner to check its quoting, working directory, time
 * limit and error reports.
 */
#include "generators/ShellCommandRunner.h"

#include "base/Files.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(ShellCommandRunnerTest, RunsToolsLikeATerminal)
{
    const QTemporaryDir place;
    // A shell would expand or split this name if it weren't quoted.
    const QString folder = place.filePath(u"it's \"$HOME\" `id`"_s);
    ASSERT_TRUE(QDir().mkpath(folder));
    const QString tool = QDir::home().filePath(u"tools/say"_s);
    writeFile(tool, "#!/bin/sh\nprintf '%s|' \"$PWD\" \"$@\"\necho wrong >&2\nexit 3\n",
              ownerOnly | QFileDevice::ExeOwner);
    // Provides the path to the tool, but also changes the directory and prints a greeting. Neither
    // may show in the result.
    writeFile(QDir::home().filePath(u".bashrc"_s), "PATH=$PATH:~/tools\ncd /\necho Welcome to Debian 12.7\n");

    const ProcessResult result = await(ShellCommandRunner::run({u"say"_s, u"a b"_s, u"$(id)"_s}, folder));
    // printf repeats its format for each argument, hence the | after each. The error output is
    // part of the same result.
    EXPECT_EQ(result.output, (folder + u"|a b|$(id)|wrong\n"_s).toUtf8());
    EXPECT_EQ(result.status, 3);
    // Shells return 127 for commands they can't find.
    EXPECT_EQ(await(ShellCommandRunner::run({u"no-such-tool"_s})).status, 127);
}

TEST(ShellCommandRunnerTest, StopsAtItsTimeLimit)
{
    const ProcessResult result = await(ShellCommandRunner::run({u"sleep"_s, u"1000"_s}, {}, 50ms));
    EXPECT_EQ(result.end, ProcessResult::End::timedOut);
}

TEST(ShellCommandRunnerTest, ReportsAFullDisk)
{
    // Only prints npm's message, so the error must be recognized by its text.
    const QString script = u"echo 'npm error nospc ENOSPC: no space left on device, write'; exit 1"_s;
    EXPECT_THROW(await(ShellCommandRunner::run({u"sh"_s, u"-c"_s, script})), FileError);
}
