#include "platform/linux/ProgramWork.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QProcess>

using namespace Qt::StringLiterals;

TEST(ProgramWorkTest, OnlyGrowsWhileTheProgramOrOneThatItStartedIsBusy)
{
    QProcess program;
    // The second shell works until it gets a line, and then waits for another one.
    program.start(u"sh"_s,
                  {u"-c"_s, u"sh -c 'while :; do :; done' & read line; kill $!; wait; echo idle; read line"_s});
    ASSERT_TRUE(program.waitForStarted());
    EXPECT_TRUE(waitUntil([&] { return workOf(program.processId()) > 100ms; }));
    program.write("\n");
    ASSERT_TRUE(program.waitForReadyRead());
    await(sleepFor(50ms));
    const auto before = workOf(program.processId());
    await(sleepFor(100ms));
    EXPECT_EQ(workOf(program.processId()), before);
    program.write("\n");
    program.waitForFinished();
}
