#include "dictation/AIFormatter.h"

#include "ai/CurrentAIService.h"
#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "platform/Pasteboard.h"
#include "ui/Alert.h"

using namespace Qt::StringLiterals;

namespace {
/// Models like to begin a mail with its subject, which has a field of its own.
QString removeSubjectLine(const QString& text)
{
    const QString body = text.section(u'\n', 1).trimmed();
    return text.startsWith(u"subject:", Qt::CaseInsensitive) && !body.isEmpty() ? body : text;
}

/// Nothing when the model failed.
Task<std::optional<QString>> formatted(std::shared_ptr<AIService> service, QString spoken, FormattingContext context,
                                       std::stop_token stop)
{
    QString problem = u"the reply holds no text"_s;
    try {
        const QString reply = withoutReasoning(co_await service->formatText(spoken, context, stop));
        if (!reply.isEmpty())
            co_return removeSubjectLine(reply);
    } catch (const AIServiceError& error) {
        // Whoever cancelled it knows.
        if (error.kind == AIServiceError::Kind::cancelled)
            co_return std::nullopt;
        problem = error.message();
    }
    logLine(u"[Quorin] AI formatting failed: "_s + problem);
    co_return std::nullopt;
}

/// After a while Ollama may run again. Empty when the user gives up.
Task<QString> tryAgain(QString spoken, FormattingContext context, std::stop_token stop)
{
    RecordingOverlayController::shared().hideOverlay();
    const auto answer = co_await ask({.title = qtTrId("ollama.connection.title"),
                                      .message = qtTrId("ollama.connection.message"),
                                      .choices = {qtTrId("common.tryAgain")},
                                      .style = Alert::Style::warning},
                                     nullptr, stop);
    if (stop.stop_requested())
        co_return {};
    if (!answer) {
        co_await Pasteboard::shared().setText(spoken);
        co_return {};
    }
    RecordingOverlayController::shared().showOverlay();
    RecordingOverlayController::shared().showProcessing();
    co_return (co_await formatted(CurrentAIService::shared().get(), spoken, context, stop)).value_or(spoken);
}
} // namespace

Task<QString> AIFormatter::finishedText(QString spoken, FormattingContext context, std::stop_token stop)
{
    const CurrentAIService& current = CurrentAIService::shared();
    const std::shared_ptr<AIService> service = current.get();
    if (!current.isAvailable()) {
        RecordingOverlayController::shared().hideOverlay();
        co_await warn(qtTrId("aiService.unavailable.title"), *co_await service->checkConnection(), nullptr, stop);
        co_return spoken;
    }
    if (const auto text = co_await formatted(service, spoken, context, stop))
        co_return *text;
    if (service->provider() == AIProvider::ollama && !stop.stop_requested())
        co_return co_await tryAgain(spoken, context, stop);
    co_return spoken;
}
