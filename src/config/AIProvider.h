#pragma once

#include "base/EnumTable.h"

#include <iterator>
#include <optional>
#include <QString>

/// The services that can answer a request. Don't change the numbers: they're stored in settings and usage records.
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
    /// For logs. In lowercase, it's also the provider's name in an organization's configuration.
    QStringView name;
    QStringView displayName;
    /// The name under which the API key is stored. Empty if the provider doesn't need a key.
    QStringView keyAccount = {};
    /// Whether requests stay on this computer.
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

/// Whether requests leave the user's own computers. Ollama also has models in the cloud: see `OwnComputers`.
constexpr bool isCloud(AIProvider provider)
{
    return !info(provider).isLocal && provider != AIProvider::quorinRemote;
}

/// Returns the provider with a stored number, or nothing if there's no such provider.
constexpr std::optional<AIProvider> aiProviderFrom(int number)
{
    if (number < 0 || number >= int(std::size(aiProviders)))
        return std::nullopt;
    return AIProvider(number);
}
