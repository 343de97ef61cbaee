#include "ai/CurrentAIService.h"

#include "ai/AIServiceFactory.h"
#include "ai/backends/UnavailableAIService.h"
#include "ai/models/OwnComputers.h"
#include "config/Settings.h"

namespace {
/// Whether the vendor refuses the key or the model. One that is busy, can't be reached, or has reached a limit will
/// answer again, so the user's text must not go to another vendor.
bool isRefused(const std::optional<AIServiceError>& problem)
{
    return problem && problem->kind == AIServiceError::Kind::refused;
}

/// The first fallback that passes its connection check. Null if there is none, or if the keyring is locked.
Task<std::shared_ptr<AIService>> workingFallback(AIProvider replaced)
{
    try {
        for (const std::shared_ptr<AIService>& fallbackService : co_await AIServiceFactory::createFallbacks(replaced)) {
            if (!co_await fallbackService->checkConnection())
                co_return fallbackService;
        }
    } catch (const AIServiceError&) {
        // there's no fallback, so the chosen provider stays
    }
    co_return {};
}
std::shared_ptr<AIService> lockedService()
{
    return std::make_shared<UnavailableAIService>(
        AIServiceError(AIServiceError::Kind::locked, qtTrId("aiService.keyringLocked")));
}

bool isRemoteSelected()
{
    return aiProviderFrom(Settings::shared().aiProvider()) == AIProvider::quorinRemote;
}

} // namespace

CurrentAIService& CurrentAIService::shared()
{
    static auto* const instance = new CurrentAIService;
    return *instance;
}

CurrentAIService::CurrentAIService() : m_service(lockedService())
{
    const auto startRebuild = [this] { start(rebuild(), "choosing the language model"); };
    const Settings& settings = Settings::shared();
    connect(&settings, &Settings::aiProviderChanged, this, startRebuild);
    connect(&settings, &Settings::apiKeyChanged, this, startRebuild);
    connect(&settings, &Settings::judgeSettingsChanged, this, startRebuild);
    connect(&KeychainManager::shared(), &KeychainManager::becameAvailable, this, startRebuild);
    // If the model turns out to be in the cloud, it needs different wrappers.
    connect(&OwnComputers::shared(), &OwnComputers::changed, this, startRebuild);
    startRebuild();
}

Task<> CurrentAIService::rebuild()
{
    const int rebuild = ++m_startedRebuilds;
    std::shared_ptr<AIService> service;
    bool isAvailable = true;
    bool isLocked = false;
    try {
        Task<std::shared_ptr<AIService>> creation = AIServiceFactory::createMainService();
        // While the pairing is being read, the previous model must not keep answering.
        if (!creation.isReady() && isRemoteSelected())
            setService(lockedService(), false);
        service = co_await std::move(creation);
        // If the chosen provider still refuses with the new settings, keep using a fallback.
        if (service->provider() == m_refusingProvider && isRefused(co_await service->checkConnection())) {
            if (const std::shared_ptr<AIService> fallbackService = co_await workingFallback(*m_refusingProvider))
                service = fallbackService;
        } else {
            m_refusingProvider.reset();
        }
    } catch (const AIServiceError& error) {
        service = std::make_shared<UnavailableAIService>(error);
        isAvailable = false;
        isLocked = error.kind == AIServiceError::Kind::locked;
    }
    if (rebuild != m_startedRebuilds)
        co_return;
    m_lastFinishedRebuild = rebuild;
    m_isLocked = isLocked;
    setService(std::move(service), isAvailable);
}

Task<> CurrentAIService::rebuildAll()
{
    co_await rebuild();
    while (m_lastFinishedRebuild != m_startedRebuilds) // another rebuild has overtaken this one
        co_await happened(this, &CurrentAIService::changed, forever);
}

Task<> CurrentAIService::unlock()
{
    if (!m_isLocked)
        co_return;
    co_await KeychainManager::shared().unlock();
    co_await rebuildAll();
}

Task<std::optional<QString>> CurrentAIService::check()
{
    co_await rebuildAll();
    const std::shared_ptr<AIService> checked = m_service;
    const std::optional<AIServiceError> problem = co_await checked->checkConnection();
    if (!problem)
        co_return std::nullopt;
    std::shared_ptr<AIService> fallbackService;
    if (isCloud(checked->provider()) && isRefused(problem))
        fallbackService = co_await workingFallback(checked->provider());
    if (!fallbackService)
        co_return problem->message();
    if (m_service == checked) {
        m_refusingProvider = checked->provider();
        setService(fallbackService, true);
    }
    co_return std::nullopt;
}

void CurrentAIService::followPairing()
{
    if (isRemoteSelected())
        start(rebuild(), "choosing the language model");
    Q_EMIT pairingChanged();
}

void CurrentAIService::setService(std::shared_ptr<AIService> service, bool isAvailable)
{
    m_service = std::move(service);
    m_isAvailable = isAvailable;
    Q_EMIT changed();
}
