#pragma once

#include "ai/AIServiceWrapper.h"

class QElapsedTimer;
class UsageTrackingStore;
struct UsageRecord;

/// Records what each request used, the failed ones too. It is the outermost wrapper.
class UsageTrackingAIService : public AIServiceWrapper
{
public:
    /// The request type says in the records what the service is for: "judge".
    UsageTrackingAIService(std::shared_ptr<AIService> service, QString requestType);
    UsageTrackingAIService(std::shared_ptr<AIService> service, QString requestType, UsageTrackingStore& store);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    bool canStream(const FormattingContext& context) const override { return wrapped()->canStream(context); }
    /// A stream is recorded once it is complete, with the context's `appName` as its request type.
    Task<AIReply> streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                              std::stop_token stop) override;

private:
    UsageRecord recordOf(const QString& requestType, const QString& text, const AIReply& reply,
                         const QElapsedTimer& clock) const;

    const QString m_requestType;
    UsageTrackingStore& m_store;
};
