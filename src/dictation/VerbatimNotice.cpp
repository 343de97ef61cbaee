#include "dictation/VerbatimNotice.h"

#include "ai/CurrentAIService.h"
#include "ai/FirstModel.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "ui/windows/Alert.h"

namespace {
Task<> offerToUnlock(QString message, std::stop_token stop)
{
    if (co_await ask({.title = qtTrId("aiService.unavailable.title"),
                      .message = message,
                      .choices = {qtTrId("common.tryAgain")},
                      .cancel = qtTrId("common.ok"),
                      .style = Alert::Style::warning,
                      .avoidsFocus = true},
                     nullptr, stop))
        co_await CurrentAIService::shared().unlock();
}

Task<> offerSettings(Alert alert, std::stop_token stop)
{
    alert.choices = {qtTrId("ai.openSettings")};
    alert.cancel = qtTrId("common.ok");
    alert.avoidsFocus = true;
    if (co_await ask(std::move(alert), nullptr, stop))
        Q_EMIT CurrentAIService::shared().settingsRequested();
}
} // namespace

void explainVerbatimText(const AIServiceError& error)
{
    static std::stop_source shown; // closes an earlier alert that says the same thing
    const char* const purpose = "explaining why words are pasted as heard";
    const CurrentAIService& current = CurrentAIService::shared();
    const bool isRefused = error.kind == AIServiceError::Kind::refused || error.kind == AIServiceError::Kind::exhausted;
    // Ollama is the default, so its users may not have chosen anything.
    const bool hasNoModel = !FirstModel::isChosen() && (error.kind == AIServiceError::Kind::missing ||
                                                        current.get()->provider() == AIProvider::ollama);
    QString reason; // an alert gives its own
    if (error.kind == AIServiceError::Kind::locked) {
        std::exchange(shown, {}).request_stop();
        start(offerToUnlock(error.message(), shown.get_token()), purpose);
    } else if (hasNoModel && !isRefused) {
        static bool isExplained = false;
        if (!std::exchange(isExplained, true))
            start(offerSettings(
                      {.title = qtTrId("dictation.asHeard.title"), .message = qtTrId("dictation.asHeard.message")}, {}),
                  purpose);
    } else if (isRefused || !current.isAvailable()) {
        std::exchange(shown, {}).request_stop();
        start(offerSettings({.title = qtTrId("aiService.unavailable.title"),
                             .message = error.message(),
                             .style = Alert::Style::warning},
                            shown.get_token()),
              purpose);
    } else {
        // Providers explain their limits in terms of tokens and organizations.
        reason = error.kind == AIServiceError::Kind::rateLimit
                     ? qtTrId("dictation.limit").arg(info(current.get()->provider()).displayName)
                     : error.message();
    }
    RecordingOverlayController::shared().showOutcome(RecordingOverlayController::Stage::verbatim, reason);
}
