#include "ai/Repetition.h"

#include <gtest/gtest.h>
#include <QString>

using namespace Qt::StringLiterals;

TEST(RepetitionTest, DetectsEndlessRepetition)
{
    const QString passage = u"The fox went home, and the moon rose. "_s;
    const std::tuple<QString, QString, qsizetype> cases[] = {
        {u"Once upon a time. "_s, passage, 150},
        {u"Once upon a time. "_s, passage, 50},
        {u"|"_s, u"---|"_s, 100},
        {u"int map[] = {"_s, u"0, "_s, 400},
        {u"Once"_s, u"\n"_s, 5000},
    };
    for (const auto& [beginning, repeated, times] : cases) {
        const QString text = beginning + repeated.repeated(times);
        const QString kept = times * repeated.size() < 4000 ? text : beginning + repeated;
        EXPECT_EQ(text.chopped(repetitionAtEnd(text)).trimmed().toStdString(), kept.trimmed().toStdString());
        EXPECT_EQ(repetitionAtEnd(text + u"Then it slept."_s), 0);
    }
}
