/*
 * Hands on a model's reply in two ways: if the output limit cut it off, it becomes an exception,
 * or it keeps its text under a notice.
 */
#include "ai/WholeAnswer.h"

#include "ai/ReasoningBlocks.h"

using namespace Qt::StringLiterals;

Task<QString> wholeAnswer(std::shared_ptr<AIService> service, QString text, FormattingContext context,
                          std::stop_token stop)
{
    AIReply reply = co_await service->reply(std::move(text), std::move(context), std::move(stop));
    if (reply.isCutOff)
        throw AIServiceError(AIServiceError::Kind::other, qtTrId("aiService.cutOff"));
    co_return reply.text;
}

QString readableAnswer(const AIReply& reply)
{
    const QString answer = withoutReasoning(reply.text);
    // A reply that was cut off within its reasoning stays empty, without the notice.
    return reply.isCutOff && !answer.isEmpty() ? qtTrId("aiService.endMissing") + u"\n\n"_s + answer : answer;
}
