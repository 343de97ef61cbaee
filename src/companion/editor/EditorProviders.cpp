/*
 * Translates between AIProvider values and the strings that editors use, and collects the
 * providers and model names to offer them. Both directions of the translation share one table.
 */
#include "companion/editor/EditorProviders.h"

#include "ai/AIServiceFactory.h"
#include "ai/models/ModelCatalog.h"
#include "ai/models/ModelChoices.h"
#include "base/EnumTable.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

namespace {
// An entry's position must equal the integer value of its enumerator, because both lookups convert
// between the two.
constexpr auto identifiers = enumTable<AIProvider, QStringView>({
    {AIProvider::anthropic, u"anthropic"},
    {AIProvider::appleIntelligence, u"apple_intelligence"},
    {AIProvider::gemini, u"gemini"},
    {AIProvider::groq, u"groq"},
    {AIProvider::mistral, u"mistral"},
    {AIProvider::ollama, u"ollama"},
    {AIProvider::openAI, u"openai"},
    {AIProvider::perplexity, u"perplexity"},
    {AIProvider::quorinRemote, u"quorin_remote"},
});
} // namespace

QString EditorProviders::identifier(AIProvider provider)
{
    return identifiers[int(provider)].toString();
}

std::optional<AIProvider> EditorProviders::withIdentifier(const QString& identifier)
{
    // The position of the match becomes the provider. For an unknown identifier, `find` returns
    // the end, so the number is the table's size, one past the last entry. The comparison is
    // case-sensitive.
    return aiProviderFrom(int(std::ranges::find(identifiers, QStringView(identifier)) - identifiers.begin()));
}

QString EditorProviders::modelName(AIProvider provider)
{
    switch (provider) {
    case AIProvider::appleIntelligence:
        return u"apple-intelligence"_s;
    case AIProvider::ollama:
        return Settings::shared().ollamaModel();
    case AIProvider::quorinRemote:
        // "remote" stands in while no paired model is known.
        return AIServiceFactory::pairedModel().value_or(u"remote"_s);
    default:
        return ModelCatalog::defaultModel(provider);
    }
}

Task<QList<AIProvider>> EditorProviders::configured()
{
    // The entry appended below doesn't come from this list, so it needs its own check against the
    // organization's rules.
    QList<AIProvider> providers = co_await ModelChoices::providers();
    // Always offered: if no computer is paired, the editor is told so when it selects this provider.
    if (!providers.contains(AIProvider::quorinRemote) &&
        EnterpriseConfigManager::shared().isProviderAllowed(AIProvider::quorinRemote))
        providers.append(AIProvider::quorinRemote);
    co_return providers;
}
