#include "ui/markdown/StreamingText.h"

#include "support/Await.h"

#include <gtest/gtest.h>
#include <QImage>

using namespace Qt::StringLiterals;

/// While the text grows, some lines are kept. They must look the same as in the complete text.
TEST(StreamingTextTest, RendersStreamedTextLikeCompleteText)
{
    const QString answer = u"Several words in a line. "_s.repeated(100) + u"\n\nאחת שתיים "_s + QString(2500, u'x');
    StreamingText whole;
    whole.resize(300, 10);
    whole.show();
    whole.append(answer);

    StreamingText grown;
    grown.resize(500, 10);
    grown.show();
    for (qsizetype i = 0; i < answer.size(); i += 700) {
        if (i == 1400)
            grown.resize(300, grown.height());
        const int before = grown.height();
        grown.append(answer.sliced(i, qMin<qsizetype>(700, answer.size() - i)));
        ASSERT_TRUE(waitUntil([&] { return grown.height() > before; }));
    }
    EXPECT_EQ(grown.text(), answer);
    EXPECT_TRUE(waitUntil([&] { return grown.grab().toImage() == whole.grab().toImage(); }));
}
