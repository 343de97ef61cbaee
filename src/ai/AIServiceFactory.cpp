/*
 * Creates AI services by putting wrappers around a backend. `createBackend` returns null if a
 * provider can't be used, and the functions after it add secret scanning, the judge if it's
 * enabled, and usage tracking on the outside. `createMainService` tries the chosen provider, then
 * the fallbacks, and turns a final null into an error with the reason. An exception, for example
 * for a locked keyring, ends the search immediately.
 */
#include "ai/AIServiceFactory.h"

#include "ai/backends/AppleIntelligenceService.h"
#include "ai/backends/cloud/CloudService.h"
#include "ai/backends/ollama/OllamaService.h"
#include "ai/judgment/JudgmentAIService.h"
#include "ai/models/OwnComputers.h"
#include "ai/secrets/SecretScanningAIService.h"
#include "ai/usage/UsageTrackingAIService.h"
#include "base/AppPaths.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

namespace {

// The order counts, because `createMainService` uses the first one that can be created. Ollama and
// the paired computer aren't listed, so they are never used as a replacement.
constexpr AIProvider fallbackProviders[] = {
    AIProvider::appleIntelligence, AIProvider::groq,   AIProvider::openAI, AIProvider::anthropic, AIProvider::gemini,
    AIProvider::perplexity,        AIProvider::mistral};

AIServiceFactory::RemoteComputer& remoteComputer()
{
    // Never deleted, so it stays valid while other static objects are destroyed at exit.
    static auto* const access = new AIServiceFactory::RemoteComputer;
    return *access;
}

Task<std::shared_ptr<AIService>> createCloudBackend(AIProvider provider, QString model)
{
    const Secret key = co_await Settings::shared().apiKey(provider);
    if (key.isDamaged)
        throw AIServiceError(AIServiceError::Kind::other,
                             qtTrId("aiService.keysDamaged").arg(AppPaths::supportDirectory()));
    // If this returned null like a missing key does, `createMainService` would silently move on to
    // another provider.
    if (key.status == Secret::Status::unavailable)
        throw AIServiceError(AIServiceError::Kind::locked, qtTrId("aiService.keyringLocked"));
    if (key.status == Secret::Status::notFound)
        co_return {};
    co_return cloudService(provider, key.value, model);
}

/// Creates the model without wrappers. Ollama's model comes from the given setting unless one is named.
Task<std::shared_ptr<AIService>> createBackend(AIProvider provider, QString model = {},
                                               Setting<QString>& ollamaModel = Settings::shared().ollamaModel)
{
    // Fallbacks and the judge are created through this function too, so the organization's rule
    // also holds for them.
    if (!EnterpriseConfigManager::shared().isProviderAllowed(provider))
        co_return {};
    switch (provider) {
    case AIProvider::appleIntelligence:
        if (!AppleIntelligenceService::isAvailable())
            co_return {};
        co_return std::make_shared<AppleIntelligenceService>();
    case AIProvider::ollama: {
        const QString address = Settings::shared().ollamaBaseURL();
        // Without a model name, the service gets the setting object itself rather than a name.
        const auto service = model.isEmpty() ? std::make_shared<OllamaService>(address, ollamaModel)
                                             : std::make_shared<OllamaService>(address, model);
        // Ollama can also lead to a model that isn't on the user's own computers. Such a model
        // needs the permission for all clouds. The check takes the finished service, so it can't
        // come earlier.
        if (!OwnComputers::isOwnModel(*service) && !EnterpriseConfigManager::shared().areAllCloudsAllowed())
            co_return {};
        co_return service;
    }
    case AIProvider::quorinRemote:
        if (!remoteComputer().createService)
            co_return {};
        // `createService` is called without `co_await`, so the pairing has to be read before it.
        co_await remoteComputer().readPairing();
        co_return remoteComputer().createService();
    default:
        co_return co_await createCloudBackend(provider, model);
    }
}

std::shared_ptr<AIService> withUsageTracking(std::shared_ptr<AIService> service,
                                             const QString& requestType = u"request"_s)
{
    return std::make_shared<UsageTrackingAIService>(std::move(service), requestType);
}

} // namespace

Task<std::shared_ptr<AIService>> AIServiceFactory::createMainService()
{
    // The user may have chosen a model on this computer, so don't fall back to one in the cloud.
    if (Settings::shared().isProviderChoiceLost())
        throw AIServiceError(AIServiceError::Kind::other, qtTrId("aiService.choiceLost"));
    // A stored name that matches no provider counts as Apple Intelligence.
    const AIProvider chosen = aiProviderFrom(Settings::shared().aiProvider()).value_or(AIProvider::appleIntelligence);
    std::shared_ptr<AIService> service = co_await createService(chosen);
    if (!service) {
        const std::vector<std::shared_ptr<AIService>> others = co_await createFallbacks(chosen);
        service = others.empty() ? nullptr : others.front();
    }
    if (!service && chosen == AIProvider::ollama)
        throw AIServiceError(AIServiceError::Kind::other,
                             qtTrId("aiService.cloudForbidden").arg(Settings::shared().ollamaModel()));
    // The rules are only consulted for the message once the fallbacks have failed too. If the
    // chosen provider is forbidden but another one works, the user gets that one and no error.
    const EnterpriseConfigManager& organization = EnterpriseConfigManager::shared();
    if (!service && !organization.isProviderAllowed(chosen))
        throw AIServiceError(AIServiceError::Kind::other,
                             organization.enterpriseState()->isUnreadable
                                 ? qtTrId("aiService.rulesUnreadable")
                                 : qtTrId("aiService.forbidden").arg(info(chosen).displayName));
    if (!service)
        throw AIServiceError(AIServiceError::Kind::missing, qtTrId("aiService.unavailable"));
    co_return service;
}

Task<std::vector<std::shared_ptr<AIService>>> AIServiceFactory::createFallbacks(AIProvider replaced)
{
    std::vector<std::shared_ptr<AIService>> services;
    for (const AIProvider provider : fallbackProviders) {
        if (provider == replaced)
            continue;
        // No judge is added to a fallback, even if judging is enabled.
        if (const std::shared_ptr<AIService> service = co_await createBackend(provider))
            services.push_back(withUsageTracking(wrapWithSecretScanning(service)));
    }
    co_return services;
}

Task<std::shared_ptr<AIService>> AIServiceFactory::createService(AIProvider provider, QString model)
{
    std::shared_ptr<AIService> service = co_await createBackend(provider, std::move(model));
    // Must come before the wrapping, which dereferences the service.
    if (!service)
        co_return {};
    service = wrapWithSecretScanning(service);
    // The judge wraps the scanned service, so what it passes on to that service is scanned. It
    // receives the function that creates a judge, not a finished one, so nothing about the judge
    // can fail here.
    if (Settings::shared().judgeEnabled())
        service = std::make_shared<JudgmentAIService>(service, createTrackedJudgeService);
    // Tracking is outermost and records the request as a whole. The judge's own requests have
    // their own tracking, under the type "judge".
    co_return withUsageTracking(service);
}

Task<std::shared_ptr<AIService>> AIServiceFactory::createTrackedJudgeService()
{
    Settings& settings = Settings::shared();
    const std::optional<AIProvider> provider = aiProviderFrom(settings.judgeProvider());
    // A paired computer only answers its own requests.
    if (!provider || provider == AIProvider::quorinRemote || settings.isJudgeChoiceLost())
        co_return {};
    // The empty model name makes `createBackend` use the judge's Ollama setting instead of the
    // main one.
    const std::shared_ptr<AIService> service = co_await createBackend(*provider, {}, settings.judgeOllamaModel);
    if (!service)
        co_return {};
    // Wrapped here and not by `createService`, which would give the judge a judge of its own.
    co_return withUsageTracking(wrapWithSecretScanning(service), u"judge"_s);
}

std::shared_ptr<AIService> AIServiceFactory::wrapWithSecretScanning(std::shared_ptr<AIService> service)
{
    // Expects the bare backend, as all callers here pass it. Models on the user's own computers
    // get the text without a scan.
    if (OwnComputers::isOwnModel(*service))
        return service;
    return std::make_shared<SecretScanningAIService>(std::move(service));
}

void AIServiceFactory::setRemoteComputer(RemoteComputer access)
{
    remoteComputer() = std::move(access);
}

Task<bool> AIServiceFactory::isPaired()
{
    // `pairedModel` can't wait for anything, so the pairing has to be read first.
    co_await remoteComputer().readPairing();
    co_return pairedModel().has_value();
}

std::optional<QString> AIServiceFactory::pairedModel()
{
    // Until `setRemoteComputer` has provided this function, no model counts as paired.
    return remoteComputer().pairedModel ? remoteComputer().pairedModel() : std::nullopt;
}
