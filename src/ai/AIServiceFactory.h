#pragma once

#include "ai/AIService.h"

#include <functional>
#include <memory>

/// Creates language models with their keys and wrappers, but never one that the organization doesn't allow. While the
/// keyring is locked, these functions throw an AIServiceError, because there may be a key in it.
namespace AIServiceFactory {

/// Creates the model that is chosen in the settings, or a fallback if that model has no key. Throws an AIServiceError
/// if there's neither. Also throws if the user's choice was lost with a damaged settings file, because then a fallback
/// would be a guess.
Task<std::shared_ptr<AIService>> createMainService();

/// Creates the fallbacks for a provider that can't be used: all others that have a key, the preferred one first.
Task<std::vector<std::shared_ptr<AIService>>> createFallbacks(AIProvider replaced);

/// Creates a model of this provider, or returns nothing if there's no key. Uses the provider's default model unless one
/// is named.
Task<std::shared_ptr<AIService>> createService(AIProvider provider, QString model = {});

/// Creates the model that judges answers, or returns nothing if it has no key.
Task<std::shared_ptr<AIService>> createTrackedJudgeService();

/// Returns the service unchanged if text for it stays on this computer.
std::shared_ptr<AIService> wrapWithSecretScanning(std::shared_ptr<AIService> service);

/// Access to the models of a paired computer, which an area above this one provides. The first two functions return
/// nothing if no computer is paired.
struct RemoteComputer
{
    std::function<std::shared_ptr<AIService>()> createService;
    std::function<std::optional<QString>()> pairedModel;
    /// Finishes when the pairing has been read, or turned out to be unreadable.
    std::function<Task<>()> readPairing = []() -> Task<> { co_return; };
};
void setRemoteComputer(RemoteComputer access);
/// Waits for the keyring the first time.
Task<bool> isPaired();
/// Returns the model as far as it's known, because the pairing may not have been read yet. Empty if no model is chosen.
std::optional<QString> pairedModel();

} // namespace AIServiceFactory
