#include "ai/Repetition.h"

#include <gtest/gtest.h>
#include <QString>

using namespace Qt::StringLiterals;

TEST(RepetitionTest, DetectsEndlessRepetition)
{
    const QString paragraph =
        QString(u"The fox ran. It saw the moon! “Hello, moon”, it said. "_s).repeated(5) + u"So?\n"_s;
    const struct
    {
        QString text;
        qsizetype surplus;
    } cases[] = {
        {u"Once. "_s + paragraph.repeated(3), 2 * paragraph.size()},
        {u"Once. "_s + paragraph.repeated(2), 0},
        {u"Once. "_s + paragraph.repeated(3) + u"Then it slept."_s, 0},
        {u"x"_s + QString(700, u'\n'), 699},
        {u"| Name | Price |\n|"_s + QString(u"---|"_s).repeated(12), 0},
        {u"<tr>\n"_s + QString(u"  <td></td>\n"_s).repeated(20), 0},
        {u"<section>\n"_s + QString(u"  <div class=\"square\"></div>\n"_s).repeated(100), 0},
        {u"int map[] = {"_s + QString(u"0, "_s).repeated(400), 0},
        {u"{\n"_s + QString(u"}\n"_s).repeated(3000), 2 * 2999},
        {u""_s, 0},
    };
    for (const auto& [text, surplus] : cases)
        EXPECT_EQ(repetitionAtEnd(text), surplus) << text.left(40).toStdString();
}

TEST(RepetitionTest, AllowsRepetitionFromTheUsersText)
{
    const auto rows = [](const QString& row, int count) { return u"A list:\n"_s + row.repeated(count) + u"\n"_s; };
    const QString signature = u"Name: ______________\nDate: ______________\n\n"_s;
    const QString german = u"Name: ______________\nDatum: ______________\n\n"_s;
    const qsizetype times = maxConsecutiveRepeats(rows(signature, 300));
    EXPECT_EQ(times, 300);
    EXPECT_EQ(repetitionAtEnd(german.repeated(300), times), 0);
    EXPECT_EQ(repetitionAtEnd(german.repeated(310), times), 10 * german.size())
        << "the model is repeating more than the original did";

    EXPECT_EQ(maxConsecutiveRepeats(u"I am sorry. "_s.repeated(20) + u"Yours"_s), 20);
    EXPECT_EQ(maxConsecutiveRepeats(u"One.\nTwo.\nOne.\nThree."_s), 1);
}
