/*
 * Chooses how to tell the user why words are pasted as they were heard, depending on the kind of
 * error and on whether formatting has worked before. A locked service leads to a question that can
 * unlock it, a service that hasn't worked yet is explained once, and a refusal or an unavailable
 * service leads to a warning. Other failures stay silent.
 */
#include "dictation/AsHeardNotice.h"

#include "ai/CurrentAIService.h"
#include "dictation/AIFormatter.h"
#include "ui/windows/Alert.h"

namespace {
Task<> offerToUnlock(QString message, std::stop_token stop)
{
    if (co_await ask({.title = qtTrId("aiService.unavailable.title"),
                      .message = message,
                      .choices = {qtTrId("common.tryAgain")},
                      .cancel = qtTrId("common.ok"),
                      .style = Alert::Style::warning,
                      .isLate = true},
                     nullptr, stop))
        co_await CurrentAIService::shared().unlock();
}
} // namespace

void tellWhyAsHeard(const AIServiceError& error)
{
    constexpr bool isLate = true;
    static std::stop_source shown; // the alert before it says the same
    const char* const purpose = "telling why words are pasted as they were heard";
    const bool isRefused = error.kind == AIServiceError::Kind::refused;
    if (error.kind == AIServiceError::Kind::locked) {
        // The old source is swapped out before it's stopped, so the token taken next belongs to a
        // fresh source and the new alert doesn't begin as stopped.
        std::exchange(shown, {}).request_stop();
        start(offerToUnlock(error.message(), shown.get_token()), purpose);
    } else if (!AIFormatter::hasWorked() && !isRefused) {
        // Later errors that reach this branch end here without an alert; they don't go on to the
        // warning below.
        static bool isTold = false;
        if (!std::exchange(isTold, true))
            start(tell(qtTrId("dictation.asHeard.title"), qtTrId("dictation.asHeard.message").arg(error.message()),
                       nullptr, {}, isLate),
                  purpose);
    } else if (isRefused || !CurrentAIService::shared().isAvailable()) {
        std::exchange(shown, {}).request_stop();
        start(warn(qtTrId("aiService.unavailable.title"), error.message(), nullptr, shown.get_token(), isLate),
              purpose);
    }
}
