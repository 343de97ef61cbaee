#include "app/SingleInstance.h"
#include "support/Await.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(SingleInstanceTest, ALaterStartCallsTheFirst)
{
    const QTemporaryDir folder;
    SingleInstance first(folder.path());
    ASSERT_TRUE(first.begin());
    EXPECT_FALSE(SingleInstance(folder.path()).begin());
    EXPECT_TRUE(await(happened(&first, &SingleInstance::startedAgain, 10s)));
}

TEST(SingleInstanceTest, StartsWhereTheFolderCantBeWritten)
{
    EXPECT_TRUE(SingleInstance(u"/nowhere"_s).begin());
}
