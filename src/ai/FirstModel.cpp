#include "ai/FirstModel.h"

#include "ai/CurrentAIService.h"
#include "config/Settings.h"
#include "ui/windows/Alert.h"

using namespace Qt::StringLiterals;

namespace {
/// The key in the settings file that says whether a model has ever answered.
const QString hasAnsweredKey = u"hasModelFinishedText"_s;

bool hasAnswered()
{
    return Settings::shared().file().value<bool>(hasAnsweredKey);
}

Task<bool> isModelMissing(AIServiceError::Kind failure)
{
    using Kind = AIServiceError::Kind;
    if (failure == Kind::missing)
        co_return true;
    // Users of other providers have entered an API key, so they've chosen a model. Ollama is the default, so its users
    // may not have chosen anything.
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    const bool isSilent = failure == Kind::connection || failure == Kind::other;
    co_return isSilent && !FirstModel::isChosen() && service->provider() == AIProvider::ollama &&
        co_await service->checkConnection();
}

Task<> offerSettings(QString text)
{
    static std::stop_source shown; // closes the previous alert, which says the same
    std::exchange(shown, {}).request_stop();
    QString message = qtTrId("ai.firstModel.message");
    if (!text.isEmpty())
        message += u"\n\n"_s + qtTrId("ai.firstModel.words").arg(text);
    if (co_await ask({.title = qtTrId("ai.firstModel.title"),
                      .message = message,
                      .choices = {qtTrId("ai.openSettings")},
                      .cancel = qtTrId("common.ok"),
                      .avoidsFocus = true},
                     nullptr, shown.get_token()))
        Q_EMIT CurrentAIService::shared().settingsRequested();
}
} // namespace

bool FirstModel::isChosen()
{
    return hasAnswered() || !Settings::shared().otherOllamaHost().isEmpty();
}

void FirstModel::noteAnswer()
{
    if (!hasAnswered())
        Settings::shared().file().setValue(hasAnsweredKey, true);
}

Task<bool> FirstModel::offerIfMissing(std::optional<AIServiceError::Kind> failure, QString text, std::stop_token stop)
{
    if (!failure || !co_await isModelMissing(*failure) || stop.stop_requested())
        co_return false;
    start(offerSettings(std::move(text)), "setting up the first language model");
    co_return true;
}
