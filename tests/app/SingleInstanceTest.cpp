#include "app/SingleInstance.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {
/// On a thread, since it blocks until the first one answers.
Task<bool> startAgain(const QTemporaryDir& folder)
{
    return onWorker([path = folder.path()] { return SingleInstance(path).begin(); });
}
} // namespace

TEST(SingleInstanceTest, ALaterStartCallsTheFirst)
{
    const QTemporaryDir folder;
    SingleInstance first(folder.path());
    ASSERT_TRUE(first.begin());
    int calls = 0;
    QObject::connect(&first, &SingleInstance::startedAgain, [&] { ++calls; });
    EXPECT_FALSE(await(startAgain(folder)));
    EXPECT_EQ(calls, 1);
}

TEST(SingleInstanceTest, ALaterStartTakesThePlaceOfOneThatIsEnding)
{
    const QTemporaryDir folder;
    auto first = std::make_unique<SingleInstance>(folder.path());
    ASSERT_TRUE(first->begin());
    first->end();
    Task<bool> later = startAgain(folder);
    EXPECT_FALSE(await(happened(first.get(), &SingleInstance::startedAgain, 1s)));
    first.reset();
    EXPECT_TRUE(await(std::move(later)));
}

TEST(SingleInstanceTest, StartsWhereTheFolderCantBeWritten)
{
    EXPECT_TRUE(SingleInstance(u"/nowhere"_s).begin());
}
