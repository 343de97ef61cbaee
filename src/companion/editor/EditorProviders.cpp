#include "companion/editor/EditorProviders.h"

#include "ai/AIServiceFactory.h"
#include "ai/models/ModelCatalog.h"
#include "ai/models/ModelChoices.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

namespace {
/// In the order of `AIProvider`.
constexpr QStringView identifiers[] = {
    u"anthropic", u"apple_intelligence", u"gemini",       u"groq", u"mistral", u"ollama",
    u"openai",    u"perplexity",         u"quorin_remote"};
static_assert(std::size(identifiers) == std::size(aiProviders));
} // namespace

QString EditorProviders::identifier(AIProvider provider)
{
    return identifiers[int(provider)].toString();
}

std::optional<AIProvider> EditorProviders::withIdentifier(const QString& identifier)
{
    return aiProviderFrom(int(std::ranges::find(identifiers, QStringView(identifier)) - identifiers));
}

QString EditorProviders::modelName(AIProvider provider)
{
    switch (provider) {
    case AIProvider::appleIntelligence:
        return u"apple-intelligence"_s;
    case AIProvider::ollama:
        return Settings::shared().ollamaModel();
    case AIProvider::quorinRemote:
        return AIServiceFactory::pairedModel().value_or(u"remote"_s);
    default:
        return ModelCatalog::defaultModel(provider);
    }
}

Task<QList<AIProvider>> EditorProviders::configured()
{
    QList<AIProvider> providers = co_await ModelChoices::providers();
    // An editor that chooses it is told that no machine is paired.
    if (!providers.contains(AIProvider::quorinRemote) &&
        EnterpriseConfigManager::shared().isProviderAllowed(AIProvider::quorinRemote))
        providers.append(AIProvider::quorinRemote);
    co_return providers;
}
