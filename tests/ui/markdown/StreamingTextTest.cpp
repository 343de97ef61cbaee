/*
 * Selects the whole text and then lets it grow, which must neither drop nor extend the selection.
 */
#include "ui/markdown/StreamingText.h"

#include "support/Await.h"
#include "ui/markdown/views/TextSelection.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(StreamingTextTest, PreservesTheSelectionWhileTheTextGrows)
{
    TextSelection selection;
    StreamingText text({}, selection);
    text.append(u"One\ntwo"_s);
    // Appended text may take a while to appear, so this waits for all 3 + 1 + 3 characters.
    ASSERT_TRUE(waitUntil([&] { return text.length() == 7; }));
    selection.selectAll();
    const int height = text.heightForWidth(300);
    text.append(u"\nthree"_s);
    ASSERT_TRUE(waitUntil([&] { return text.heightForWidth(300) > height; }));
    EXPECT_EQ(selection.text(), u"One\ntwo"_s);
}
