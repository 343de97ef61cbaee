#pragma once

#include "ai/AIServiceWrapper.h"

/// Lets no text with secrets in it go to a model unless the user agrees; where the organisation enforces this, none at
/// all. Throws a SecretScanningError for a text that stays here.
class SecretScanningAIService : public AIServiceWrapper
{
public:
    /// The name tells the user who would read the secrets.
    SecretScanningAIService(std::shared_ptr<AIService> service, QString providerName)
        : AIServiceWrapper(std::move(service)), m_providerName(std::move(providerName))
    {
    }

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;

private:
    const QString m_providerName;
};
