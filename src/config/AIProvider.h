#pragma once

#include "base/EnumTable.h"

#include <iterator>
#include <optional>
#include <QString>

/// The back-ends that can answer a request. Settings and usage records store the numbers.
enum class AIProvider {
    anthropic,
    appleIntelligence,
    gemini,
    groq,
    mistral,
    ollama,
    openAI,
    perplexity,
    quorinRemote,
};

struct AIProviderInfo
{
    AIProvider provider;
    /// For logs; in lower case also the provider's name in an organisation's configuration.
    QStringView name;
    QStringView displayName;
    /// The secret that holds its API key; empty when it needs none.
    QStringView keyAccount = {};
    /// Requests stay on this machine.
    bool isLocal = false;
};

/// In the order in which windows list them.
inline constexpr AIProviderInfo aiProviders[] = {
    {AIProvider::anthropic, u"anthropic", u"Anthropic (Claude)", u"AnthropicAPIKey"},
    {AIProvider::appleIntelligence, u"appleIntelligence", u"Apple Intelligence", {}, true},
    {AIProvider::gemini, u"gemini", u"Google (Gemini)", u"GeminiAPIKey"},
    {AIProvider::groq, u"groq", u"Groq", u"GroqAPIKey"},
    {AIProvider::mistral, u"mistral", u"Mistral", u"MistralAPIKey"},
    {AIProvider::ollama, u"ollama", u"Ollama (Local)", {}, true},
    {AIProvider::openAI, u"openAI", u"OpenAI (ChatGPT)", u"OpenAIAPIKey"},
    {AIProvider::perplexity, u"perplexity", u"Perplexity", u"PerplexityAPIKey"},
    {AIProvider::quorinRemote, u"quorinRemote", u"Quorin Computer (Remote)"},
};
static_assert(isInEnumOrder(aiProviders, &AIProviderInfo::provider));

constexpr const AIProviderInfo& info(AIProvider provider)
{
    return aiProviders[int(provider)];
}

/// The provider with a stored number; none for a number that no provider has.
constexpr std::optional<AIProvider> aiProviderFrom(int number)
{
    if (number < 0 || number >= int(std::size(aiProviders)))
        return std::nullopt;
    return AIProvider(number);
}
