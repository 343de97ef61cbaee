#include "ai/AIService.h"

Task<QString> AIService::formatText(QString text, FormattingContext context, std::stop_token stop)
{
    co_return (co_await reply(std::move(text), std::move(context), std::move(stop))).text;
}
