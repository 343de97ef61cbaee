/*
 * Lets several controllers compete for one progress display, which goes to the latest request
 * still active and falls back to an earlier one when that ends. A dialog takes the display away
 * until it is answered.
 */
#include "ui/windows/QuickActionProgressController.h"

#include "support/Await.h"
#include "support/ShownAlert.h"
#include "support/ShownProgress.h"
#include "ui/windows/Alert.h"

using namespace Qt::StringLiterals;

TEST(QuickActionProgressControllerTest, ShowsTheLatestRequest)
{
    QuickActionProgressController first, last;
    first.show(u"first"_s);
    {
        QuickActionProgressController ending;
        ending.show(u"ending"_s);
        last.show(u"last"_s);
    }
    // Updating a covered request doesn't bring it to the front, but the new text is kept for its
    // return.
    first.updateMessage(u"first, later"_s);
    ASSERT_EQ(progressMessage(), u"last"_s);

    cancelProgress();
    EXPECT_TRUE(last.stopToken().stop_requested());
    EXPECT_FALSE(first.isCancelled());
    // Showing a canceled controller again has no effect.
    last.show(u"too late"_s);
    EXPECT_EQ(progressMessage(), u"first, later"_s);
    first.hide();
    EXPECT_FALSE(shownProgress());
}

TEST(QuickActionProgressControllerTest, HidesWhileADialogIsOpen)
{
    QuickActionProgressController progress;
    progress.show(u"working"_s);
    Task<> question = tell(u"A secret"_s, u"Send it?"_s);
    ASSERT_TRUE(waitUntil([] { return shownAlert() && !shownProgress(); }));
    press(u"OK"_s);
    await(std::move(question));
    EXPECT_TRUE(waitUntil(shownProgress));
}
