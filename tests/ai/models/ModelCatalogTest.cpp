/*
 * Checks the default models and the cost of requests. A cost is optional: no value means that the
 * price is unknown, while zero means that the provider is free.
 */
#include "ai/models/ModelCatalog.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(ModelCatalogTest, KnowsDefaultModelsAndFreeProviders)
{
    for (const AIProviderInfo& provider : aiProviders) {
        // Providers with an account for a key count as vendors. They need a default model, and for
        // a made-up model their cost is unknown; the others have no default and cost 0.
        const bool isVendor = !provider.keyAccount.isEmpty();
        EXPECT_EQ(ModelCatalog::defaultModel(provider.provider).isEmpty(), !isVendor) << provider.name.toUtf8().data();
        EXPECT_EQ(ModelCatalog::cost(provider.provider, u"any-model"_s, 1000, 1000),
                  isVendor ? std::nullopt : std::optional(0.0));
    }
    EXPECT_TRUE(ModelCatalog::pricesDate().isValid());
}

TEST(ModelCatalogTest, PricesModelsAndTheirDatedReleases)
{
    // The release of 2024-11-20 costs the same as plain gpt-4o, but that of 2024-05-13 has its own
    // price. The audio model shows that a matching beginning isn't enough to borrow a price.
    const struct
    {
        AIProvider provider;
        QString model;
        std::optional<double> cost; ///< of a million input tokens and two million output tokens
    } cases[] = {
        {AIProvider::openAI, u"gpt-4o"_s, 22.5},
        {AIProvider::openAI, u"gpt-4o-2024-11-20"_s, 22.5},
        {AIProvider::openAI, u"gpt-4o-2024-05-13"_s, 35},
        {AIProvider::openAI, u"gpt-4o-audio-preview"_s, std::nullopt},
        {AIProvider::openAI, u"gpt-5.9"_s, std::nullopt},
        {AIProvider::openAI, {}, std::nullopt},
        {AIProvider::anthropic, u"claude-3-haiku-20240307"_s, 2.75},
        {AIProvider::perplexity, u"llama-3.1-sonar-small-128k-online"_s, 0.605}, // there's also a fee for each request
        {AIProvider::mistral, u"mistral-small-latest"_s, 1.35},
    };
    for (const auto& [provider, model, expected] : cases) {
        const std::optional<double> cost = ModelCatalog::cost(provider, model, 1'000'000, 2'000'000);
        // Compared separately, because value_or(0) below makes an unknown price look like a free
        // model.
        EXPECT_EQ(cost.has_value(), expected.has_value()) << model.toStdString();
        EXPECT_NEAR(cost.value_or(0), expected.value_or(0), 1e-9) << model.toStdString();
    }
}
