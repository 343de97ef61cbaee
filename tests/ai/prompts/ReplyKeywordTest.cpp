#include "ai/prompts/ReplyKeyword.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ReplyKeywordTest, FindsKeywordsDespiteFormatting)
{
    using enum ReplyKeyword;
    const QList<ReplyKeyword> all{question, action, request};
    const struct
    {
        QString reply;
        std::optional<ReplyKeyword> word;
    } cases[] = {
        {u"QUORIN_QUESTION"_s, question},
        {u"QUORIN_ORDER."_s, action},
        {u"Quorin\\_Request"_s, request},
        {u"\"Quorin_Order\""_s, action},
        {u"**QUORIN\\_QUESTION**"_s, question},
        {u"<dictation>\nQUORIN QUESTION\n</dictation>"_s, question},
        {u"QUORIN_QUESTION\n\nThe clause says that you can leave within a month."_s, question},
        {u"The answer is: `QUORIN_ORDER`"_s, action},
        {u"<think>Is it QUORIN_ORDER? No.</think>See you on Tuesday."_s, std::nullopt},
        {u"Quorin order."_s, action},
        {u"Quorin orders the entries by date."_s, std::nullopt},
        {u"Click Quorin, then Request a Feature."_s, std::nullopt},
        {u"Is that a Quorin question?"_s, std::nullopt},
        {u"I have a question about Quorin. In order to use it, do I need a key?"_s, std::nullopt},
        {{}, std::nullopt},
    };
    for (const auto& [reply, word] : cases)
        EXPECT_EQ(replyKeywordIn(reply, all), word) << reply.toStdString();
    EXPECT_EQ(replyKeywordIn(u"QUORIN_ORDER"_s, {question}), std::nullopt) << "this word wasn't offered to the model";
}

TEST(ReplyKeywordTest, RemovesKeywordsFromReplies)
{
    const std::pair<QString, QString> cases[] = {
        {u"QUORIN_TEXT See you at six."_s, u"See you at six."_s},
        {u"**QUORIN\\_TEXT**:\n\nSee you at six."_s, u"See you at six."_s},
        {u"<dictation>\n`QUORIN_TEXT`\nSee you.\n</dictation>"_s, u"<dictation>\nSee you.\n</dictation>"_s},
        {u"\"QUORIN_TEXT See you.\""_s, u"\"See you.\""_s},
        {u"QUORIN_TEXT\n    return total"_s, u"    return total"_s},
        {u"<QUORIN_TEXT>\nSee you.\n</QUORIN_TEXT>"_s, u"See you.\n"_s},
        {u"[QUORIN_TEXT] See you."_s, u"See you."_s},
        {u"The word QUORIN_TEXT, followed by that text:\nSee you."_s, u"See you."_s},
        {u"QOURIN_TEXTE\nSee you."_s, u"See you."_s},
        {u"Open the Quorin text window."_s, u"Open the Quorin text window."_s},
        {u"QUERY_TEXT = QUORUM_SIZE"_s, u"QUERY_TEXT = QUORUM_SIZE"_s},
        {u"Set `QUORIN_SITE`.\nQUORIN_PORT=1"_s, u"Set `QUORIN_SITE`.\nQUORIN_PORT=1"_s},
    };
    for (const auto& [reply, text] : cases)
        EXPECT_EQ(withoutKeyword(reply), text);
}
