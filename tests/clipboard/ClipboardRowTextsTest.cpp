/*
 * Checks the two texts of a clipboard row, the shortened preview and the age, with tables of
 * inputs placed on both sides of each limit.
 */
#include "clipboard/ClipboardRowTexts.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ClipboardRowTextsTest, PreviewsTheFirstTwoLines)
{
    // One visible character made of four UTF-16 units. 120 flags are 480 units long and still fit,
    // so the limit has to count visible characters and not cut a flag in half.
    const QString flag = u"🇫🇷"_s;
    const std::pair<QString, QString> cases[] = {
        {u"\n\n alpha\nbeta\ngamma"_s, u"alpha beta"_s},
        {u"alpha\r\nbeta\r\n"_s, u"alpha beta"_s},
        {flag.repeated(120), flag.repeated(120)},
        {flag.repeated(121), flag.repeated(120) + u"..."_s},
        {u"x"_s.repeated(100'000), u"x"_s.repeated(120) + u"..."_s},
    };
    for (const auto& [content, preview] : cases)
        EXPECT_EQ(ClipboardRowTexts::preview(content).toStdString(), preview.toStdString());
}

TEST(ClipboardRowTextsTest, RoundsAgesDown)
{
    // Ages in seconds. The negative one is a time 500 seconds ahead of now. "yesterday" means 24
    // to 48 elapsed hours, whatever the calendar date.
    const std::pair<int, const char*> cases[] = {
        {-500, "just now"}, {59, "just now"},     {60, "1 min ago"},     {3599, "59 min ago"},   {3600, "1h ago"},
        {86399, "23h ago"}, {86400, "yesterday"}, {172799, "yesterday"}, {172800, "2 days ago"},
    };
    const QDateTime now = QDateTime::currentDateTimeUtc();
    for (const auto& [seconds, age] : cases)
        EXPECT_EQ(ClipboardRowTexts::relativeTimeString(now.addSecs(-seconds), now).toStdString(), age);
}
