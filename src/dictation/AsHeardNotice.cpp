#include "dictation/AsHeardNotice.h"

#include "ai/CurrentAIService.h"
#include "dictation/AIFormatter.h"
#include "ui/windows/Alert.h"

void tellWhyAsHeard(const AIServiceError& error)
{
    constexpr bool isLate = true;
    const char* const purpose = "telling why words are pasted as they were heard";
    const bool isRefused = error.kind == AIServiceError::Kind::refused;
    if (!AIFormatter::hasWorked() && !isRefused) {
        static bool isTold = false;
        if (!std::exchange(isTold, true))
            start(tell(qtTrId("dictation.asHeard.title"), qtTrId("dictation.asHeard.message").arg(error.message()),
                       nullptr, {}, isLate),
                  purpose);
    } else if (isRefused || !CurrentAIService::shared().isAvailable()) {
        static std::stop_source shown; // the alert before it says the same
        std::exchange(shown, {}).request_stop();
        start(warn(qtTrId("aiService.unavailable.title"), error.message(), nullptr, shown.get_token(), isLate),
              purpose);
    }
}
