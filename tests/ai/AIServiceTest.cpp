#include "support/Await.h"
#include "support/ScriptedModel.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(AIServiceTest, FlagsOrRejectsIncompleteAnswers)
{
    AIReply reply{.text = u"<think>[0]?</think>\n[1, 2"_s};
    ScriptedModel model([&] { return reply; });
    const auto answers = [&] {
        return QStringList{await(model.formatText({}, {})), await(model.readableText({}, {}))};
    };
    EXPECT_EQ(answers(), QStringList({u"[1, 2"_s, u"[1, 2"_s}));
    EXPECT_EQ(await(model.completeText({}, {})), u"[1, 2"_s);

    reply.isCutOff = true;
    EXPECT_EQ(answers(), QStringList({u"[1, 2"_s, qtTrId("aiService.endMissing") + u"\n\n[1, 2"_s}));
    EXPECT_THROW(await(model.completeText({}, {})), AIServiceError);

    reply.lacksKnowledge = true;
    EXPECT_EQ(await(model.readableText({}, {})),
              qtTrId("aiService.endMissing") + u"\n\n"_s + qtTrId("aiService.withoutNotes") + u"\n\n[1, 2"_s);

    reply.text = u"<think>Only a thought"_s;
    EXPECT_EQ(answers(), QStringList({u""_s, u""_s}));
}
