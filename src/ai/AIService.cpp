#include "ai/AIService.h"

Task<QString> AIService::formatText(QString text, FormattingContext context, std::stop_token stop)
{
    co_return (co_await reply(std::move(text), std::move(context), std::move(stop))).text;
}

Task<QString> AIService::streamAnswer(QString text, FormattingContext context, PieceHandler onPiece,
                                      std::stop_token stop)
{
    if (!canStream(context))
        co_return co_await formatText(std::move(text), std::move(context), std::move(stop));
    co_return (co_await streamReply(std::move(text), std::move(context), std::move(onPiece), std::move(stop))).text;
}

Task<AIReply> AIService::streamReply(QString text, FormattingContext context, PieceHandler, std::stop_token stop)
{
    return reply(std::move(text), std::move(context), std::move(stop));
}
