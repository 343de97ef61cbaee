/*
 * Awaits a model's reply and turns the outcome into an answer, a silent end or an error with a
 * text for the user.
 */
#include "quickactions/ModelAnswer.h"

#include "ai/CurrentAIService.h"
#include "ai/FirstModel.h"
#include "base/Log.h"
#include "dictation/requests/RequestError.h"

using namespace Qt::StringLiterals;

void requireModel(const QString& message)
{
    if (!CurrentAIService::shared().isAvailable())
        throw RequestError(qtTrId("aiService.unavailable.title"), message);
}

Task<QString> modelAnswer(Task<QString> reply, FailureAlert failure, std::stop_token stop)
{
    QString answer;
    auto kind = AIServiceError::Kind::other;
    // Stays the reason if the model reports no error but sends no text, which counts as a failure
    // of the kind `other`.
    QString reason = qtTrId("quickActions.emptyAnswer");
    try {
        answer = co_await std::move(reply);
    } catch (const AIServiceError& error) {
        kind = error.kind;
        reason = error.message();
    }
    // A stop is checked first, so it hides a finished answer as well as an error.
    if (stop.stop_requested() || (kind == AIServiceError::Kind::cancelled && !failure.reportsDeclinedPrompt))
        co_return {};
    if (!answer.isEmpty())
        co_return answer;
    if (co_await FirstModel::offerIfMissing(kind, {}, stop))
        co_return {};
    logLine(u"❌ [Quorin] %1: %2"_s.arg(failure.title, name(kind)));
    throw RequestError(failure.title, failure.message.arg(reason));
}
