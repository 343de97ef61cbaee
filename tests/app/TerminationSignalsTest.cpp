#include "app/TerminationSignals.h"
#include "support/Await.h"

#include <csignal>
#include <gtest/gtest.h>

TEST(TerminationSignalsTest, IgnoresBrokenPipes)
{
    std::signal(SIGPIPE, SIG_DFL); // Qt ignores it after the first write to a socket or a process
    TerminationSignals signals;
    bool isEnding = false;
    QObject::connect(&signals, &TerminationSignals::received, [&] { isEnding = true; });
    std::raise(SIGPIPE);
    EXPECT_TRUE(staysSo([&] { return !isEnding; }, 100ms));
}
