/*
 * Helpers for the end of a chat request: they interpret a reply that asks for an action, save what
 * is left of an interrupted answer, and have a finished answer checked by a second model. They
 * share no state, and none of them changes the request or the answer that it gets.
 */
#include "chat/ChatRequest.h"

#include "actions/ActionPromptBuilder.h"
#include "ai/AIServiceFactory.h"
#include "ai/judgment/Judge.h"
#include "ai/judgment/JudgmentReviewWindowController.h"
#include "ai/prompts/ReplyKeyword.h"
#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "chat/ChatPrompt.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

bool onlyNeedsAction(const AIReply& reply)
{
    // The keyword is removed before the rest is measured. Trimming keeps line breaks around the
    // text from counting as a second line.
    return replyKeywordIn(reply.text, {ReplyKeyword::action}) &&
           !ChatPrompt::answerIn(withoutKeyword(reply.text)).trimmed().contains(u'\n');
}

QList<ChatMessage> partialAnswer(const ChatRequest& request)
{
    // An answer that so far consists only of reasoning becomes empty here and yields no message.
    const QString partial = withoutReasoning(request.answer);
    const bool proposes =
        request.offersActions && ActionPromptBuilder::hasStartedAction(request.answer, request.answer.size());
    if (partial.isEmpty() || proposes)
        return {};
    return {{.role = ChatMessage::Role::assistant, .content = partial, .modelName = request.modelName}};
}

// The parameters are taken by value, because the coroutine still needs them after it has been
// suspended, when the caller's variables may be gone.
Task<> judgeAnswer(QString question, QStringList subjects, QString answer)
{
    if (!Settings::shared().judgePathEnabled(JudgmentPath::chat))
        co_return;
    // The verdict stays approved if no judge is available or the review throws an AIServiceError.
    JudgmentResult result{.verdict = JudgmentVerdict::approved};
    try {
        if (const std::shared_ptr<AIService> judge = co_await AIServiceFactory::createTrackedJudgeService())
            result = co_await review({.appName = u"chat-judge"_s,
                                      .path = JudgmentPath::chat,
                                      .originalPrompt = question,
                                      .primaryOutput = answer,
                                      .background = Background::knowledge,
                                      .subjects = subjects},
                                     judge);
    } catch (const AIServiceError& error) {
        logLine(u"[ChatController] Judge verification failed: %1"_s.arg(name(error.kind)));
    }
    if (isProblem(result.verdict))
        co_await JudgmentReviewWindowController::inform(result);
}
