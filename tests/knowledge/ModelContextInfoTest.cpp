/*
 * Checks the chunk budget for six model names: "gpt-4o" gets 15, but "GPT-4" gets 12, like the
 * made-up name "mine".
 */
#include "knowledge/ModelContextInfo.h"

#include <gtest/gtest.h>

TEST(ModelContextInfoTest, ChoosesTheChunkBudgetByModel)
{
    const std::pair<const char*, int> cases[] = {
        {"GPT-4", 12}, {"gpt-4o", 15}, {"phi3:mini", 6}, {"mistral-small-latest", 15}, {"qwen2.5:7b", 15}, {"mine", 12},
    };
    for (const auto& [model, budget] : cases)
        EXPECT_EQ(ModelContextInfo::chunkBudget(QLatin1String(model)), budget) << model;
}
