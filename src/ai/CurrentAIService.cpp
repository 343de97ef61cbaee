#include "ai/CurrentAIService.h"

#include "ai/AIServiceFactory.h"
#include "ai/backends/UnavailableAIService.h"
#include "ai/models/OwnComputers.h"
#include "config/Settings.h"

namespace {
/// The first fallback that passes its connection check. Null if there is none, or if the keyring is locked.
Task<std::shared_ptr<AIService>> workingFallback(AIProvider missing)
{
    try {
        for (const std::shared_ptr<AIService>& fallbackService : co_await AIServiceFactory::createFallbacks(missing)) {
            if (!co_await fallbackService->checkConnection())
                co_return fallbackService;
        }
    } catch (const AIServiceError&) {
        // there's no fallback, so the chosen provider stays
    }
    co_return {};
}
std::shared_ptr<AIService> waitingForKeyring()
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

CurrentAIService::CurrentAIService() : m_service(waitingForKeyring())
{
    const auto follow = [this] { start(rebuild(), "choosing the language model"); };
    const Settings& settings = Settings::shared();
    connect(&settings, &Settings::aiProviderChanged, this, follow);
    connect(&settings, &Settings::apiKeyChanged, this, follow);
    connect(&settings, &Settings::judgeSettingsChanged, this, follow);
    connect(&KeychainManager::shared(), &KeychainManager::becameAvailable, this, follow);
    // If the model turns out to be in the cloud, it needs different wrappers.
    connect(&OwnComputers::shared(), &OwnComputers::changed, this, follow);
    follow();
}

Task<> CurrentAIService::rebuild()
{
    const int rebuild = ++m_rebuilds;
    std::shared_ptr<AIService> service;
    bool isAvailable = true;
    bool isLocked = false;
    try {
        Task<std::shared_ptr<AIService>> creation = AIServiceFactory::createMainService();
        // While the pairing is being read, the previous model must not keep answering.
        if (!creation.isReady() && isRemoteSelected())
            replace(waitingForKeyring(), false);
        service = co_await std::move(creation);
        // If the chosen provider still doesn't answer with the new settings, keep using a fallback.
        if (service->provider() == m_silent && co_await service->checkConnection()) {
            if (const std::shared_ptr<AIService> fallbackService = co_await workingFallback(*m_silent))
                service = fallbackService;
        } else {
            m_silent.reset();
        }
    } catch (const AIServiceError& error) {
        service = std::make_shared<UnavailableAIService>(error);
        isAvailable = false;
        isLocked = error.kind == AIServiceError::Kind::locked;
    }
    if (rebuild != m_rebuilds)
        co_return;
    m_finishedRebuild = rebuild;
    m_isLocked = isLocked;
    replace(std::move(service), isAvailable);
}

Task<> CurrentAIService::rebuildAll()
{
    co_await rebuild();
    while (m_finishedRebuild != m_rebuilds) // another rebuild has overtaken this one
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
    const std::optional<QString> problem = co_await checked->checkConnection();
    if (!problem || !isCloud(checked->provider()))
        co_return problem;
    const std::shared_ptr<AIService> fallbackService = co_await workingFallback(checked->provider());
    if (!fallbackService)
        co_return problem;
    if (m_service == checked) {
        m_silent = checked->provider();
        replace(fallbackService, true);
    }
    co_return std::nullopt;
}

void CurrentAIService::followPairing()
{
    if (isRemoteSelected())
        start(rebuild(), "choosing the language model");
    Q_EMIT pairingChanged();
}

void CurrentAIService::replace(std::shared_ptr<AIService> service, bool isAvailable)
{
    m_service = std::move(service);
    m_isAvailable = isAvailable;
    Q_EMIT changed();
}
