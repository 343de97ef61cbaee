#include "ai/usage/UsageTrackingAIService.h"

#include "ai/judgment/JudgmentError.h"
#include "ai/usage/UsageTrackingStore.h"

#include <QElapsedTimer>

UsageTrackingAIService::UsageTrackingAIService(std::shared_ptr<AIService> service, QString requestType)
    : UsageTrackingAIService(std::move(service), std::move(requestType), UsageTrackingStore::shared())
{
}

UsageTrackingAIService::UsageTrackingAIService(std::shared_ptr<AIService> service, QString requestType,
                                               UsageTrackingStore& store)
    : AIServiceWrapper(std::move(service)), m_requestType(std::move(requestType)), m_store(store)
{
}

Task<AIReply> UsageTrackingAIService::reply(QString text, FormattingContext context, std::stop_token stop)
{
    QElapsedTimer clock;
    clock.start();
    const auto record = [&](int inputTokens, int outputTokens) {
        return UsageRecord::ofReply(provider(), model(), m_requestType, inputTokens, outputTokens,
                                    double(clock.nsecsElapsed()) / 1e6);
    };
    const auto recordReply = [&](const AIReply& reply) {
        const bool isCounted = reply.inputTokens > 0 || reply.outputTokens > 0;
        m_store.record(isCounted ? record(reply.inputTokens, reply.outputTokens)
                                 : record(estimatedTokens(text), estimatedTokens(reply.text)));
    };
    try {
        AIReply reply = co_await wrapped()->reply(text, std::move(context), std::move(stop));
        recordReply(reply);
        co_return reply;
    } catch (const JudgmentError& error) {
        recordReply(error.reply); // costs as much as an approved one
        throw;
    } catch (...) {
        UsageRecord failed = record(0, 0);
        failed.costUSD = 0;
        failed.success = false;
        m_store.record(failed);
        throw;
    }
}
