#include "chat/ChatRequest.h"

#include "ai/AIServiceFactory.h"
#include "ai/judgment/Judge.h"
#include "ai/judgment/JudgmentReviewWindowController.h"
#include "base/Log.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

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
        co_await JudgmentReviewWindowController::inform(result);
}
