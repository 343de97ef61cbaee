#include "chat/ChatRequest.h"

#include "ai/AIServiceFactory.h"
#include "ai/AIServiceWrapper.h"
#include "ai/backends/OllamaService.h"
#include "ai/CurrentAIService.h"
#include "ai/judgment/Judge.h"
#include "ai/judgment/JudgmentReviewWindowController.h"
#include "ai/usage/UsageTrackingStore.h"
#include "base/Log.h"
#include "chat/ChatPrompt.h"
#include "config/Settings.h"

#include <QElapsedTimer>

using namespace Qt::StringLiterals;

Task<QString> answerTo(QString prompt, std::function<void(const QString& piece)> grew, std::stop_token stop)
{
    const auto ollama = unwrap<OllamaService>(CurrentAIService::shared().get());
    if (!ollama)
        co_return co_await CurrentAIService::shared().get()->formatText(prompt, ChatPrompt::context(), stop);

    QElapsedTimer clock;
    clock.start();
    QElapsedTimer turn;
    turn.start();
    OllamaStream stream = co_await ollama->streamText(prompt, ChatPrompt::context(), stop);
    QString answer;
    while (const std::optional<QString> piece = co_await stream.piece()) {
        answer += *piece;
        grew(*piece);
        // Nothing waits while pieces are here already, and the windows want to be drawn.
        if (turn.hasExpired(8)) {
            co_await sleepFor(0ms, stop);
            turn.start();
        }
    }
    // The wrapper that does this for other answers sees none of this one.
    UsageTrackingStore::shared().record(UsageRecord::ofReply(AIProvider::ollama, ollama->model(), u"chat"_s,
                                                             estimatedTokens(prompt), estimatedTokens(answer),
                                                             double(clock.nsecsElapsed()) / 1e6));
    co_return answer;
}

Task<> judgeAnswer(QString question, QString answer)
{
    if (!Settings::shared().judgePathEnabled(JudgmentPath::chat))
        co_return;
    JudgmentResult result{.verdict = JudgmentVerdict::approved};
    try {
        if (const std::shared_ptr<AIService> judge = co_await AIServiceFactory::createTrackedJudgeService())
            result = co_await review({.appName = u"chat-judge"_s,
                                      .path = JudgmentPath::chat,
                                      .originalPrompt = question,
                                      .primaryOutput = answer},
                                     judge);
    } catch (const AIServiceError& error) {
        logLine(u"[ChatController] Judge verification failed: %1"_s.arg(name(error.kind)));
    }
    if (isProblem(result.verdict))
        co_await JudgmentReviewWindowController::present(result);
}
