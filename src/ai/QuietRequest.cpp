#include "ai/QuietRequest.h"

#include "ai/backends/ollama/OllamaQueue.h"
#include "ai/CurrentAIService.h"
#include "ai/models/OwnComputers.h"

namespace {
/// Whether the model runs on one of the user's own computers.
bool isOwn(const AIService& service)
{
    return service.provider() == AIProvider::quorinRemote || OwnComputers::isOwnModel(service);
}
} // namespace

Task<QString> QuietRequest::formatText(std::shared_ptr<AIService> service, QString text, FormattingContext context,
                                       std::stop_token stop)
{
    if (!isOwn(*service))
        co_return co_await service->formatText(text, context, stop);
    OllamaQueue& queue = OllamaQueue::shared();
    for (;;) {
        while (queue.isBusy() || queue.idleTime() < pause) {
            if (!co_await sleepFor(std::max(pause - queue.idleTime(), std::chrono::milliseconds(1)), stop))
                throw AIServiceError(AIServiceError::Kind::cancelled, {});
        }
        // Don't load a model that the user has replaced in the meantime. But what was said to a local model stays
        // local.
        if (const std::shared_ptr<AIService> current = CurrentAIService::shared().get();
            current->provider() == AIProvider::ollama && OwnComputers::isOwnModel(*current))
            service = current;
        std::stop_source attempt;
        const std::stop_callback stopped(stop, [&attempt] { attempt.request_stop(); });
        Task<QString> answer = service->formatText(text, context, attempt.get_token());
        QObject scope; // from now on, the queue only reports other requests
        QObject::connect(&queue, &OllamaQueue::used, &scope, [&attempt] { attempt.request_stop(); });
        try {
            co_return co_await std::move(answer);
        } catch (const AIServiceError&) {
            if (stop.stop_requested() || !attempt.stop_requested())
                throw;
        }
    }
}
