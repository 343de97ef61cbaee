#include "dictation/VerbatimNotice.h"

#include "ai/CurrentAIService.h"
#include "ai/FirstModel.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "ui/windows/Alert.h"

namespace {
/// The button of this alert leads to the solution: unlocking the keyring, or the settings.
Task<> offerSolution(Alert alert, bool isLocked, std::stop_token stop)
{
    alert.choices = {isLocked ? qtTrId("common.tryAgain") : qtTrId("ai.openSettings")};
    alert.cancel = qtTrId("common.ok");
    alert.avoidsFocus = true;
    if (!co_await ask(std::move(alert), nullptr, stop))
        co_return;
    if (isLocked)
        co_await CurrentAIService::shared().unlock();
    else
        Q_EMIT CurrentAIService::shared().settingsRequested();
}
} // namespace

void explainVerbatimText(const AIServiceError& error)
{
    static std::stop_source shown; // closes the earlier alert
    const CurrentAIService& current = CurrentAIService::shared();
    const bool isLocked = error.kind == AIServiceError::Kind::locked;
    const bool isRefused = error.kind == AIServiceError::Kind::refused || error.kind == AIServiceError::Kind::exhausted;
    // Ollama is the default, so its users may not have chosen anything.
    const bool hasNoModel = !FirstModel::isChosen() && (error.kind == AIServiceError::Kind::missing ||
                                                        current.get()->provider() == AIProvider::ollama);
    std::optional<Alert> alert;
    QString reason; // an alert gives its own
    if (hasNoModel && !isRefused && !isLocked) {
        static bool isExplained = false;
        if (!std::exchange(isExplained, true))
            alert = {.title = qtTrId("dictation.asHeard.title"), .message = qtTrId("dictation.asHeard.message")};
    } else if (isLocked || isRefused || !current.isAvailable()) {
        alert = {
            .title = qtTrId("aiService.unavailable.title"), .message = error.message(), .style = Alert::Style::warning};
    } else {
        // Providers explain their limits in terms of tokens and organizations.
        reason = error.kind == AIServiceError::Kind::rateLimit
                     ? qtTrId("dictation.limit").arg(info(current.get()->provider()).displayName)
                     : error.message();
    }
    if (alert) {
        std::exchange(shown, {}).request_stop();
        start(offerSolution(*alert, isLocked, shown.get_token()), "explaining why words are pasted as heard");
    }
    RecordingOverlayController::shared().showOutcome(RecordingOverlayController::Stage::verbatim, reason);
}
