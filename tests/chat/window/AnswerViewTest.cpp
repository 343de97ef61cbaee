/*
 * Feeds an answer of some 10,000 characters to the view in portions, and checks that a link
 * defined in its very last line is resolved in both the first and the last part.
 */
#include "chat/window/conversation/AnswerView.h"

#include "ui/markdown/views/DocumentView.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(AnswerViewTest, ResolvesLinkReferencesInLongAnswers)
{
    const QString text = u"Several words in a line.\n\n"_s.repeated(400);
    AnswerView view({.content = u"[a][1]\n\n"_s + text + u"[b][1]\n\n[1]: https://c.d"_s});
    while (view.addPart(700)) {
    }
    const auto texts = view.findChildren<DocumentView*>();
    ASSERT_GT(texts.size(), 1);
    EXPECT_TRUE(texts.first()->accessibleName().startsWith(u"a\n"_s));
    EXPECT_TRUE(texts.last()->accessibleName().endsWith(u"\nb"_s));
}
