/*
 * Wraps another AI service and hands a record of each finished request to the store, without
 * changing the answer or hiding an error. Both ways of asking measure the time around the wrapped
 * call and build their record with `recordOf`. They differ in the request type and in how they
 * treat errors.
 */
#include "ai/usage/UsageTrackingAIService.h"

#include "ai/FirstModel.h"
#include "ai/judgment/JudgmentError.h"
#include "ai/secrets/SecretScanningError.h"
#include "ai/usage/UsageTrackingStore.h"

#include <QElapsedTimer>

namespace {
double milliseconds(const QElapsedTimer& clock)
{
    return double(clock.nsecsElapsed()) / 1e6;
}
} // namespace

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
    try {
        // The text is copied, not moved, because the record may need it afterwards to estimate the
        // tokens.
        AIReply reply = co_await wrapped()->reply(text, std::move(context), std::move(stop));
        m_store.record(recordOf(m_requestType, text, reply, clock));
        FirstModel::noteAnswer();
        co_return reply;
    } catch (const JudgmentError& error) {
        m_store.record(recordOf(m_requestType, text, error.reply, clock)); // a rejected answer costs the same
        throw;
    } catch (const SecretScanningError&) {
        throw; // the text was never sent
    } catch (...) {
        // Counts the request as failed, without tokens. The cost is set to 0 explicitly, because
        // an empty cost would make the month's total look incomplete.
        UsageRecord failed = UsageRecord::forReply(provider(), model(), m_requestType, 0, 0, milliseconds(clock));
        failed.costUSD = 0;
        failed.success = false;
        m_store.record(failed);
        throw;
    }
}

Task<AIReply> UsageTrackingAIService::streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                                                  std::stop_token stop)
{
    QElapsedTimer clock;
    clock.start();
    // The context is copied, because its `appName` is needed for the record. If the stream throws,
    // the lines below are skipped and nothing is recorded.
    AIReply reply = co_await wrapped()->streamReply(text, context, std::move(onPiece), std::move(stop));
    m_store.record(recordOf(context.appName, text, reply, clock));
    FirstModel::noteAnswer();
    co_return reply;
}

UsageRecord UsageTrackingAIService::recordOf(const QString& requestType, const QString& text, const AIReply& reply,
                                             const QElapsedTimer& clock) const
{
    // One reported count is enough to trust both: 0 and 50 stay as they are. Only if both are 0
    // are the two estimated from the texts.
    const bool isCounted = reply.inputTokens > 0 || reply.outputTokens > 0;
    return UsageRecord::forReply(provider(), model(), requestType,
                                 isCounted ? reply.inputTokens : estimatedTokens(text),
                                 isCounted ? reply.outputTokens : estimatedTokens(reply.text), milliseconds(clock));
}
