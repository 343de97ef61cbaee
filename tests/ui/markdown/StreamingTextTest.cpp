#include "ui/markdown/StreamingText.h"

#include "support/Await.h"

#include <gtest/gtest.h>
#include <QImage>

using namespace Qt::StringLiterals;

namespace {

/// What is shown once nothing changes any more.
QImage picture(StreamingText& text)
{
    for (int height = -1; height != text.height();) {
        height = text.height();
        await(sleepFor(150ms));
    }
    return text.grab().toImage();
}

} // namespace

/// Lines that are kept while the text grows must be those of the whole text.
TEST(StreamingTextTest, LooksTheSameInPiecesAndAtOnce)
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
        grown.append(answer.sliced(i, qMin<qsizetype>(700, answer.size() - i)));
        await(sleepFor(60ms));
    }
    grown.resize(300, grown.height());
    EXPECT_EQ(grown.text(), answer);
    EXPECT_GT(whole.height(), 0);
    EXPECT_EQ(picture(grown), picture(whole));
}
