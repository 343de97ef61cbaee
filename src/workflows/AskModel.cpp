/*
 * Forwards one prompt unchanged and stops the request once the time limit passes or the caller's
 * token is stopped.
 */
#include "workflows/AskModel.h"

#include "ai/CurrentAIService.h"

using namespace Qt::StringLiterals;

Task<QString> askModel(QString prompt, Background background, std::chrono::milliseconds limit, std::stop_token stop)
{
    std::stop_source request;
    // Captures a copy, which shares its stop state with `request`, so the timer and the caller end
    // the same request.
    const auto end = [request]() mutable { request.request_stop(); };
    const std::stop_callback stopped(stop, end);
    QObject scope;
    callAfter(limit, &scope, end);
    co_return co_await CurrentAIService::shared().get()->formatText(
        prompt, {.appName = u"Quorin"_s, .appType = TextFormat::rawPrompt, .background = background},
        request.get_token());
}
