/*
 * Feeds the parser clean, wrapped, nested and broken replies from a judge and compares complete
 * results. Whatever the reply looks like, parsing has to end in a result and not in an error.
 */
#include "ai/judgment/JudgmentResponseParser.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(JudgmentResponseParserTest, ReturnsAVerdictForEveryReply)
{
    using enum JudgmentVerdict;
    const QString unreadable = qtTrId("judgment.unreadable");
    // In the third case two objects are readable: the later one counts, and its confidence of 7 is
    // limited to 1. Braces and quotes inside strings don't end an object, and the verdict's case
    // doesn't matter.
    const struct
    {
        QString reply;
        JudgmentVerdict verdict = uncertain;
        QString reasoning = {};
        // Cases that leave this out expect 0, even the one with the unknown verdict "perfect" and
        // a confidence of 1.
        double confidence = 0;
    } cases[] = {
        {uR"({"verdict":"approved","reasoning":"Fine.","confidence":0.9})"_s, approved, u"Fine."_s, 0.9},
        {u"Sure:\n```json\n{\n  \"verdict\": \"Rejected\",\n  \"reasoning\": \"“}” or \\\"{\\\" is missing.\"\n}\n```"_s,
         rejected, u"“}” or \"{\" is missing."_s},
        {uR"({"verdict":"rejected"}? No. {"verdict":"approved","confidence":7})"_s, approved, {}, 1},
        {uR"(Schema: {"verdict":"approved"|"rejected"}. Mine: {"result": {"verdict":"uncertain","reasoning":"2019?"}})"_s,
         uncertain, u"2019?"_s},
        {uR"({"verdict":"approved","reasoning":"cut of)"_s, uncertain, unreadable},
        {uR"({"verdict":"perfect","confidence":1})"_s, uncertain, unreadable},
        {uR"({"verdict":["approved"]})"_s, uncertain, unreadable},
        {u"Approved."_s, uncertain, unreadable},
        {{}, uncertain, unreadable},
        {u"{\""_s.repeated(100'000), uncertain, unreadable},
    };
    for (const auto& [reply, verdict, reasoning, confidence] : cases) {
        // The longest reply has 200,000 characters of objects that never close, so the trace is
        // cut.
        SCOPED_TRACE(reply.left(200).toStdString());
        // The question, the answer and the path must be passed on even if the reply is unreadable.
        const JudgmentResult expected{verdict,       reasoning,   confidence,
                                      u"question"_s, u"answer"_s, JudgmentPath::rewrite};
        EXPECT_EQ(JudgmentResponseParser::parse(reply, u"question"_s, u"answer"_s, JudgmentPath::rewrite), expected);
    }
}
