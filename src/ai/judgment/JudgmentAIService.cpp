/*
 * Holds back the answers of another service until a judge has seen them. `reply` gets the whole
 * answer first, and only then looks for a judge. `canStream` refuses the same contexts that
 * `reply` judges, so that their answers take that path.
 */
#include "ai/judgment/JudgmentAIService.h"

#include "ai/judgment/Judge.h"
#include "ai/judgment/JudgmentError.h"
#include "ai/ReasoningBlocks.h"
#include "base/Log.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

namespace {

// Reads the setting on each call, so a change already applies to the next answer. A context
// without a path is never judged.
bool isJudged(const FormattingContext& context)
{
    return context.judgmentPath && Settings::shared().judgePathEnabled(*context.judgmentPath);
}

/// Returns nothing if there's no verdict, because the user should still get the answer.
Task<std::optional<JudgmentResult>> judge(JudgmentRequest request, JudgmentAIService::FindJudge findJudge,
                                          std::stop_token stop)
{
    QStringView reason = u"no judge is available";
    try {
        if (const std::shared_ptr<AIService> service = co_await findJudge())
            co_return co_await review(request, service, stop);
    } catch (const std::exception& error) {
        // After a stop, the caller expects the request to end, not an unjudged answer.
        if (stop.stop_requested())
            throw;
        reason = kindForLog(error);
    }
    logLine(u"An answer for %1 wasn't judged: %2"_s.arg(name(request.path), reason));
    co_return std::nullopt;
}

} // namespace

JudgmentAIService::JudgmentAIService(std::shared_ptr<AIService> service, FindJudge findJudge)
    : AIServiceWrapper(std::move(service)), m_findJudge(std::move(findJudge))
{
}

Task<AIReply> JudgmentAIService::reply(QString text, FormattingContext context, std::stop_token stop)
{
    const AIReply reply = co_await wrapped()->reply(text, context, stop);
    if (!isJudged(context))
        co_return reply;
    // The judge sees the answer without its reasoning, but the caller gets the unchanged reply. If
    // there's nothing besides reasoning, there's nothing to judge.
    const QString answer = withoutReasoning(reply.text);
    if (answer.isEmpty())
        co_return reply;

    const JudgmentPath path = *context.judgmentPath;
    const auto result = co_await judge({.appName = u"%1-judge"_s.arg(name(path)),
                                        .path = path,
                                        .originalPrompt = text,
                                        .primaryOutput = answer,
                                        .background = context.background,
                                        .subjects = context.subjects.isEmpty() ? QStringList{text} : context.subjects},
                                       m_findJudge, stop);
    // A missing result isn't a problem, so the answer passes if no judge was found or the judge
    // failed.
    if (result && isProblem(result->verdict))
        throw JudgmentError::rejected(*result, reply);
    co_return reply;
}

bool JudgmentAIService::canStream(const FormattingContext& context) const
{
    return !isJudged(context) && wrapped()->canStream(context);
}

Task<AIReply> JudgmentAIService::streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                                             std::stop_token stop)
{
    // Passes pieces on without a judge, so callers must ask `canStream` first.
    return wrapped()->streamReply(std::move(text), std::move(context), std::move(onPiece), std::move(stop));
}
