/*
 * Follows a label through a wait: its text changes after set delays, and a reason held in the
 * shared WaitReason replaces it for as long as it is held.
 */
#include "ui/labels/WaitingLabel.h"

#include "support/Await.h"
#include "ui/labels/WaitReason.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(WaitingLabelTest, UpdatesItsTextWhileWaiting)
{
    WaitingLabel label({1ms, 5ms, 1h});
    label.start(u"Thinking"_s);
    EXPECT_EQ(label.text(), u"Thinking"_s);
    EXPECT_TRUE(waitUntil([&] { return label.text() == qtTrId("loading.stillWorking"); }));

    label.start();
    EXPECT_TRUE(label.isHidden());
    label.stop();
    // Both short delays would pass within these 10 ms, so a timer that survived the stop could
    // show the label again.
    EXPECT_TRUE(staysSo([&] { return label.isHidden(); }, 10ms));
}

TEST(WaitingLabelTest, ShowsTheReasonForALongWait)
{
    // Delays of an hour leave the reason as the only cause for a change.
    WaitingLabel waiting({1h, 1h, 1h}), idle({1h, 1h, 1h});
    waiting.start(u"Thinking"_s);
    std::unique_ptr<QObject> reason = WaitReason::shared().hold(u"It reads"_s, 1ms);
    EXPECT_TRUE(waitUntil([&] { return waiting.text() == u"It reads"; }));
    EXPECT_TRUE(idle.isHidden());
    reason.reset();
    EXPECT_EQ(waiting.text(), u"Thinking"_s);
}
