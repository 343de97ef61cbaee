#include "ui/labels/WaitingLabel.h"

#include "support/Await.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(WaitingLabelTest, ItsTextsComeWhileTheWaitLastsAndEndWithIt)
{
    WaitingLabel label({1ms, 5ms, 1h});
    label.start(u"Thinking"_s);
    EXPECT_EQ(label.text(), u"Thinking"_s);
    EXPECT_TRUE(waitUntil([&] { return label.text() == qtTrId("loading.stillWorking"); }));

    label.start();
    EXPECT_TRUE(label.isHidden());
    label.stop();
    EXPECT_TRUE(staysSo([&] { return label.isHidden(); }, 10ms));
}
