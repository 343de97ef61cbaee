#pragma once

#include "ai/AIServiceWrapper.h"

class QElapsedTimer;
class UsageTrackingStore;
struct UsageRecord;

/// Records what each request used, even if it failed. This is the outermost wrapper.
class UsageTrackingAIService : public AIServiceWrapper
{
public:
    /// `requestType` is what the records say about the purpose of this service, such as "judge".
    UsageTrackingAIService(std::shared_ptr<AIService> service, QString requestType);
    UsageTrackingAIService(std::shared_ptr<AIService> service, QString requestType, UsageTrackingStore& store);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    bool canStream(const FormattingContext& context) const override { return wrapped()->canStream(context); }
    /// Records a stream once it's complete, with the context's `appName` as the request type.
    Task<AIReply> streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                              std::stop_token stop) override;

private:
    UsageRecord recordOf(const QString& requestType, const QString& text, const AIReply& reply,
                         const QElapsedTimer& clock) const;

    const QString m_requestType;
    UsageTrackingStore& m_store;
};
