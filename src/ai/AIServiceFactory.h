#pragma once

#include "ai/AIService.h"

#include <functional>
#include <memory>

/// Builds language models with their keys and wrappers. One that the organisation forbids is never built. While the
/// keyring is locked these throw an AIServiceError, since it is unknown whether a key exists.
namespace AIServiceFactory {

/// The provider of the settings or, when it has no key, a fallback. Throws an AIServiceError when there is neither, and
/// when the user's choice was lost with a damaged settings file: there is no fallback for that.
Task<std::shared_ptr<AIService>> createMainService();

/// The fallbacks: all other providers that have their keys, the preferred one first.
Task<std::vector<std::shared_ptr<AIService>>> createStandIns(AIProvider missing);

/// This provider and no other, with its usual model unless one is named; nothing when it has no key.
Task<std::shared_ptr<AIService>> createService(AIProvider provider, QString model = {});

/// The model that judges answers; nothing when it has no key.
Task<std::shared_ptr<AIService>> createTrackedJudgeService();

/// A service that keeps texts on this machine is returned as it is.
std::shared_ptr<AIService> wrapWithSecretScanning(std::shared_ptr<AIService> service);

/// The models of a paired machine, from an area above this one. The first two give nothing when no machine is paired.
struct RemoteMachine
{
    std::function<std::shared_ptr<AIService>()> createService;
    std::function<std::optional<QString>()> pairedModel;
    /// Finishes when the pairing is read, or known to be unreadable.
    std::function<Task<>()> readPairing = []() -> Task<> { co_return; };
};
void setRemoteMachine(RemoteMachine machine);
/// Waits for the keyring the first time.
Task<bool> isPaired();
/// As far as the pairing has been read; empty while no model is chosen.
std::optional<QString> pairedModel();

} // namespace AIServiceFactory
