/*
 * Checks that only one instance runs per data folder and that a second start reaches the first
 * one. begin() returns true for the instance that may run and false for one that has to give way.
 * The second start happens on a worker thread while await() keeps the first instance's event loop
 * going, so that it can answer.
 */
#include "app/SingleInstance.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QLocalSocket>
#include <QTemporaryDir>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {
/// Runs on another thread, because it blocks until the first instance answers.
Task<bool> startAgain(const QTemporaryDir& folder)
{
    // Copies the path for the worker. The second instance lives only until begin() has returned.
    return onWorker([path = folder.path()] { return SingleInstance(path, path).begin(); });
}
} // namespace

TEST(SingleInstanceTest, NotifiesTheRunningInstance)
{
    const QTemporaryDir folder;
    SingleInstance first(folder.path(), folder.path());
    ASSERT_TRUE(first.begin());
    int calls = 0;
    QObject::connect(&first, &SingleInstance::startedAgain, [&] { ++calls; });
    EXPECT_FALSE(await(startAgain(folder)));
    EXPECT_EQ(calls, 1);
}

TEST(SingleInstanceTest, ReplacesAnInstanceThatIsQuitting)
{
    const QTemporaryDir folder;
    auto first = std::make_unique<SingleInstance>(folder.path(), folder.path());
    ASSERT_TRUE(first->begin());
    first->end();
    int calls = 0;
    QObject::connect(first.get(), &SingleInstance::startedAgain, [&] { ++calls; });
    Task<bool> later = startAgain(folder);
    // The wait is twice the lock's timeout, so the newcomer must neither give up nor disturb an
    // instance that is quitting. It takes over only when that one is destroyed.
    EXPECT_TRUE(staysSo([&] { return calls == 0 && !later.isReady(); }, 2 * SingleInstance::lockTimeout));
    first.reset();
    EXPECT_TRUE(await(std::move(later)));
}

TEST(SingleInstanceTest, PreventsTwoSessionsFromSharingData)
{
    const QTemporaryDir data;
    const QTemporaryDir sessions[2];
    SingleInstance first(data.path(), sessions[0].path());
    ASSERT_TRUE(first.begin());
    // The session folders differ, so the shared data folder alone must be enough to refuse the
    // second start.
    EXPECT_FALSE(SingleInstance(data.path(), sessions[1].path()).begin());
}

TEST(SingleInstanceTest, RecoversAfterDescriptorsRunOut)
{
    const QTemporaryDir folder;
    SingleInstance first(folder.path(), folder.path());
    ASSERT_TRUE(first.begin());
    int calls = 0;
    QObject::connect(&first, &SingleInstance::startedAgain, [&] { ++calls; });

    QLocalSocket caller;
    caller.connectToServer(folder.filePath(u"quorin"_s)); // waits to be accepted
    rlimit before;
    getrlimit(RLIMIT_NOFILE, &before);
    // Only the soft limit drops to zero: open descriptors keep working, but accepting the caller
    // fails. The hard limit stays, so the old value can be restored.
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    QCoreApplication::processEvents();
    setrlimit(RLIMIT_NOFILE, &before);
    ASSERT_EQ(calls, 0);

    // Calls may go unnoticed at first, so the test keeps trying. Each attempt must still be turned
    // away.
    EXPECT_TRUE(waitUntil([&] {
        EXPECT_FALSE(await(startAgain(folder)));
        return calls > 0;
    }));
}

TEST(SingleInstanceTest, StartsWithoutAWritableFolder)
{
    // Being unable to create its files must not keep the program from starting.
    EXPECT_TRUE(SingleInstance(u"/nowhere"_s, u"/nowhere"_s).begin());
}
