/*
 * Decides which text from a window may reach the current model. `windowText` checks this before it
 * returns anything, and callers can ask `maySendWindowText` again later, since the model and the
 * privacy setting can change.
 */
#include "quickactions/WindowText.h"

#include "ai/CurrentAIService.h"
#include "ai/models/OwnComputers.h"
#include "ai/secrets/SecretSearch.h"
#include "config/Settings.h"
#include "screen/ScreenCaptureService.h"

bool maySendWindowText(const QString& text)
{
    const std::shared_ptr<AIService> reader = CurrentAIService::shared().get();
    // For the user's own model, neither privacy mode nor secrets matter.
    return OwnComputers::isOwnModel(*reader) || !(Settings::shared().screenContextPrivacyMode() || mayHaveSecret(text));
}

Task<QString> windowText(Application target, std::stop_token stop)
{
    const std::optional<ScreenContext> context = co_await ScreenCaptureService::shared().awaitContext(stop);
    // A later request may have read a different window in the meantime.
    if (!context || context->application.window != target.window || !maySendWindowText(context->text))
        co_return {};
    co_return context->text;
}
