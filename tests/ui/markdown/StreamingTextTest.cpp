#include "ui/markdown/StreamingText.h"

#include "support/Await.h"

#include <gtest/gtest.h>
#include <QImage>

using namespace Qt::StringLiterals;

/// While the text grows, some lines are kept. They must look the same as in the complete text.
TEST(StreamingTextTest, RendersStreamedTextLikeCompleteText)
{
    const QString answer = u"Several words in a line. "_s.repeated(100) + u"\n\nאחת שתיים "_s + QString(2500, u'x');
    StreamingText appendedAtOnce;
    appendedAtOnce.resize(300, 10);
    appendedAtOnce.show();
    appendedAtOnce.append(answer);

    StreamingText appendedInPieces;
    appendedInPieces.resize(500, 10);
    appendedInPieces.show();
    for (qsizetype i = 0; i < answer.size(); i += 700) {
        if (i == 1400)
            appendedInPieces.resize(300, appendedInPieces.height());
        const int before = appendedInPieces.height();
        appendedInPieces.append(answer.sliced(i, qMin<qsizetype>(700, answer.size() - i)));
        ASSERT_TRUE(waitUntil([&] { return appendedInPieces.height() > before; }));
    }
    EXPECT_EQ(appendedInPieces.text(), answer);
    EXPECT_TRUE(waitUntil([&] { return appendedInPieces.grab().toImage() == appendedAtOnce.grab().toImage(); }));
}
