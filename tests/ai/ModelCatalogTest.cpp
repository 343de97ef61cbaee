#include "ai/ModelCatalog.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ModelCatalogTest, EveryVendorHasADefaultModelWithAPrice)
{
    for (const AIProviderInfo& provider : aiProviders) {
        const QString model = ModelCatalog::defaultModel(provider.provider);
        EXPECT_EQ(model.isEmpty(), provider.keyAccount.isEmpty()) << model.toStdString();
        const std::optional<double> cost = ModelCatalog::cost(provider.provider, model, 1000, 1000);
        ASSERT_TRUE(cost) << model.toStdString();
        EXPECT_EQ(*cost > 0, !provider.keyAccount.isEmpty()) << model.toStdString();
    }
    EXPECT_TRUE(ModelCatalog::pricesDate().isValid());
}

TEST(ModelCatalogTest, PricesAModelByTheLongestListedBeginningOfItsName)
{
    const auto cost = [](const QString& model) { return ModelCatalog::cost(AIProvider::openAI, model, 1000, 100); };
    EXPECT_EQ(cost(u"gpt-4o-2024-11-20"_s), cost(u"gpt-4o"_s));
    EXPECT_EQ(cost(u"gpt-4o-mini-2024-07-18"_s), cost(u"gpt-4o-mini"_s));
    EXPECT_NE(cost(u"gpt-4o-mini"_s), cost(u"gpt-4o"_s));
    EXPECT_EQ(cost(u"a-model-of-next-year"_s), std::nullopt);
    EXPECT_EQ(cost(u"gpt"_s), std::nullopt);
    EXPECT_EQ(cost({}), std::nullopt);
}

TEST(ModelCatalogTest, PricesAreForAMillionTokens)
{
    const auto cost = [](qint64 input, qint64 output) {
        return ModelCatalog::cost(AIProvider::openAI, u"gpt-4o"_s, input, output).value();
    };
    EXPECT_DOUBLE_EQ(cost(1'000'000, 0), 2.5);
    EXPECT_DOUBLE_EQ(cost(2000, 500), 0.005 + 0.005);
}
