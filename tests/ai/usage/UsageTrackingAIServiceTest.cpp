/*
 * Checks that the service writes one usage record for each request, whether it succeeds or fails.
 * Each case scripts the model's answer, sends the same question, waits for the store to write, and
 * reads the row through a database connection of its own.
 */
#include "ai/usage/UsageTrackingAIService.h"

#include "ai/usage/UsageTrackingStore.h"
#include "config/Settings.h"
#include "storage/SqliteDatabase.h"
#include "support/Await.h"
#include "support/ScriptedModel.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(UsageTrackingAIServiceTest, RecordsTokensAndCostPerRequest)
{
    const QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    Settings settings{folder.filePath(u"settings.json"_s), keychain};
    UsageTrackingStore store{folder.path(), settings};
    const auto model = std::make_shared<ScriptedModel>(nullptr, AIProvider::openAI, u"gpt-4o"_s);
    UsageTrackingAIService service(model, u"judge"_s, store);

    const struct
    {
        std::optional<AIReply> answer;
        qint64 inputTokens;
        qint64 outputTokens;
        double cost;
    } cases[] = {
        {AIReply{u"Fine."_s, 1000, 200}, 1000, 200, 0.0045},
        {AIReply{u"12345678"_s}, 3, 2, 0.0000275}, // the backend hasn't counted the tokens
        {std::nullopt, 0, 0, 0},
    };
    for (const auto& [answer, inputTokens, outputTokens, cost] : cases) {
        // Holds a reference to this round's answer, which is enough because the request ends
        // within the round.
        model->answer = [&answer] {
            return answer ? *answer : throw AIServiceError(AIServiceError::Kind::rateLimit, u"Too many requests"_s);
        };
        try {
            EXPECT_EQ(await(service.formatText(u"Question 123"_s, {})), answer.value().text);
        } catch (const AIServiceError& error) {
            EXPECT_FALSE(answer);
            EXPECT_EQ(error.kind, AIServiceError::Kind::rateLimit);
        }
        // The reply can arrive before the record is written, so reading the file any earlier might
        // find no row.
        ASSERT_TRUE(await(happened(&store, &UsageTrackingStore::changed, patience)));

        SqliteDatabase database(folder.filePath(u"usage-tracking.db"_s));
        SqliteStatement row(database, u"SELECT input_tokens, output_tokens, cost_usd, success, request_type, "
                                      "model_name, provider FROM usage_records"_s);
        ASSERT_TRUE(row.next());
        EXPECT_EQ(row.integer(0), inputTokens);
        EXPECT_EQ(row.integer(1), outputTokens);
        EXPECT_NEAR(row.number(2), cost, 1e-12);
        EXPECT_EQ(row.integer(3), answer.has_value());
        EXPECT_EQ(row.text(4), u"judge"_s);
        EXPECT_EQ(row.text(5), u"gpt-4o"_s);
        EXPECT_EQ(row.integer(6), int(AIProvider::openAI));
        EXPECT_FALSE(row.next());
        // The next round expects its own record in the first row and no second one.
        database.execute(u"DELETE FROM usage_records"_s);
    }
}
