/*
 * Builds the text functions on top of `reply`: they remove the model's reasoning, and each treats
 * a truncated answer in its own way. `streamAnswer` chooses between `reply` and `streamReply`, and
 * both routes return a complete `AIReply`.
 */
#include "ai/AIService.h"

#include "ai/ReasoningBlocks.h"

Task<QString> AIService::formatText(QString text, FormattingContext context, std::stop_token stop,
                                    std::chrono::milliseconds limit)
{
    // `reply` accepts only one stop token, so the caller's stop and the time limit both trigger
    // this source. The lambda holds a copy, but copies of a stop source share their state.
    std::stop_source request;
    const auto stopRequest = [request]() mutable { request.request_stop(); };
    const std::stop_callback stopped(stop, stopRequest);
    QObject scope;
    if (limit != forever)
        callAfter(limit, &scope, stopRequest);
    const AIReply answer = co_await reply(text, std::move(context), request.get_token());
    co_return withoutReasoning(answer.text, text).trimmed();
}

Task<QString> AIService::completeText(QString text, FormattingContext context, std::stop_token stop)
{
    const AIReply answer = co_await reply(text, std::move(context), std::move(stop));
    if (answer.isCutOff)
        throw AIServiceError(AIServiceError::Kind::other, qtTrId("aiService.cutOff"));
    // Not trimmed, unlike the other two, because that would remove the first line's indentation.
    co_return withoutReasoning(answer.text, text);
}

Task<QString> AIService::readableText(QString text, FormattingContext context, std::stop_token stop)
{
    context.isAnswerToUser = true;
    const AIReply answer = co_await reply(text, std::move(context), std::move(stop));
    const QString readable = withoutReasoning(answer.text, text).trimmed();
    // Stays empty even if a note applies, so that a note alone can't pass for an answer.
    if (readable.isEmpty())
        co_return readable;
    QStringList paragraphs;
    if (answer.isCutOff)
        paragraphs << qtTrId("aiService.endMissing");
    if (answer.lacksKnowledge)
        paragraphs << qtTrId("aiService.withoutNotes");
    co_return (paragraphs << readable).join(u"\n\n");
}

Task<AIReply> AIService::streamAnswer(QString text, FormattingContext context, PieceHandler onPiece,
                                      std::stop_token stop)
{
    // Must come before `canStream`, which gets the context and may depend on it.
    context.isAnswerToUser = true;
    if (!canStream(context))
        return reply(std::move(text), std::move(context), std::move(stop));
    return streamReply(std::move(text), std::move(context), std::move(onPiece), std::move(stop));
}

Task<AIReply> AIService::streamReply(QString text, FormattingContext context, PieceHandler, std::stop_token stop)
{
    return reply(std::move(text), std::move(context), std::move(stop));
}
