#include "ai/AIService.h"

Task<QString> AIService::formatText(QString text, FormattingContext context, std::stop_token stop)
{
    co_return (co_await reply(std::move(text), std::move(context), std::move(stop))).text;
}

Task<AIReply> AIService::streamAnswer(QString text, FormattingContext context, PieceHandler onPiece,
                                      std::stop_token stop)
{
    if (!canStream(context))
        return reply(std::move(text), std::move(context), std::move(stop));
    return streamReply(std::move(text), std::move(context), std::move(onPiece), std::move(stop));
}

Task<AIReply> AIService::streamReply(QString text, FormattingContext context, PieceHandler, std::stop_token stop)
{
    return reply(std::move(text), std::move(context), std::move(stop));
}
