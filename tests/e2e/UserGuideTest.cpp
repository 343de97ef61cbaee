#include "e2e/Program.h"
#include "e2e/User.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(UserGuideTest, OpensFromTheSettings)
{
    Program quorin;
    User user(quorin);
    quorin.start();
    ASSERT_TRUE(user.openSettings(u"Quick Actions"_s));
    ASSERT_TRUE(user.click(u"User Guide"_s));
    ASSERT_TRUE(user.sees(u"right Ctrl + Shift"_s));
    ASSERT_TRUE(user.click(u"Commands Reference"_s));
    EXPECT_TRUE(user.sees(u"This is a complete reference"_s));
}
