#pragma once

#include "ai/AIServiceWrapper.h"

class UsageTrackingStore;

/// Records what each request used, the failed ones too. It stands before all other wrappers.
class UsageTrackingAIService : public AIServiceWrapper
{
public:
    /// The request type says in the records what the service is for: "judge".
    UsageTrackingAIService(std::shared_ptr<AIService> service, QString requestType);
    UsageTrackingAIService(std::shared_ptr<AIService> service, QString requestType, UsageTrackingStore& store);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;

private:
    const QString m_requestType;
    UsageTrackingStore& m_store;
};
