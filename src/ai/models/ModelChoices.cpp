/*
 * Lists the models that the user can pick, and reads and stores the choice. `all` starts from
 * `providers`, which asks `isUsable` about each one, and splits only Ollama into its models.
 * `current` reports what the settings say and `answering` what the running service uses. The two
 * differ while a fallback is in use, so `choose` compares with both.
 */
#include "ai/models/ModelChoices.h"

#include "ai/AIServiceFactory.h"
#include "ai/backends/AppleIntelligenceService.h"
#include "ai/backends/ollama/OllamaService.h"
#include "ai/CurrentAIService.h"
#include "ai/models/OllamaModelKnowledge.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"

namespace {
Task<bool> isUsable(AIProvider provider)
{
    switch (provider) {
    case AIProvider::appleIntelligence:
        co_return AppleIntelligenceService::isAvailable();
    case AIProvider::ollama:
        // Doesn't ask the server, so Ollama is listed even when it isn't running.
        co_return true;
    case AIProvider::quorinRemote:
        co_return co_await AIServiceFactory::isPaired();
    default:
        co_return (co_await Settings::shared().apiKey(provider)).status == Secret::Status::found;
    }
}
} // namespace

// "llama3.2" equals "llama3.2:latest". Other providers leave the model empty on both sides, so
// only the provider counts.
bool ModelChoice::operator==(const ModelChoice& other) const
{
    return provider == other.provider && OllamaModelKnowledge::areSame(ollamaModel, other.ollamaModel);
}

Task<QList<AIProvider>> ModelChoices::providers()
{
    QList<AIProvider> usable;
    for (const AIProviderInfo& info : aiProviders) {
        // The organization's rule comes first, so a forbidden provider isn't even asked for its
        // key.
        if (EnterpriseConfigManager::shared().isProviderAllowed(info.provider) && co_await isUsable(info.provider))
            usable.append(info.provider);
    }
    co_return usable;
}

Task<QList<ModelChoice>> ModelChoices::all()
{
    QList<ModelChoice> choices;
    for (const AIProvider provider : co_await providers()) {
        if (provider != AIProvider::ollama) {
            choices.append({provider});
            continue;
        }
        QStringList models = co_await OllamaService::getAvailableModels(Settings::shared().ollamaBaseURL());
        if (models.isEmpty())
            models.append(Settings::shared().ollamaModel());
        for (const QString& model : models)
            choices.append({provider, model});
    }
    co_return choices;
}

ModelChoice ModelChoices::current()
{
    const Settings& settings = Settings::shared();
    // A stored number that matches no provider falls back to Apple Intelligence.
    const AIProvider provider = aiProviderFrom(settings.aiProvider()).value_or(AIProvider::appleIntelligence);
    return {provider, provider == AIProvider::ollama ? settings.ollamaModel() : QString()};
}

std::optional<ModelChoice> ModelChoices::answering()
{
    if (!CurrentAIService::shared().isAvailable())
        return {};
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    return ModelChoice{service->provider(), service->provider() == AIProvider::ollama ? service->model() : QString()};
}

// When no model can answer, `answering` is empty and equals no choice, so the provider is stored
// again even if it's already the current one.
void ModelChoices::choose(const ModelChoice& choice)
{
    Settings& settings = Settings::shared();
    // If a fallback is in use, choosing the stored provider again switches back to it.
    if (choice == current() && choice == answering())
        return;
    // Don't store the default model just because its provider was chosen, or it would no longer count as the default.
    if (choice.provider == AIProvider::ollama && choice.ollamaModel != settings.ollamaModel())
        settings.ollamaModel.set(choice.ollamaModel);
    settings.aiProvider.set(int(choice.provider));
}
