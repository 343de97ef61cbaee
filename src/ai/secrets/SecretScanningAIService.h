#pragma once

#include "ai/AIServiceWrapper.h"

/// Lets no text with secrets in it go to a model unless the user agrees; where the organisation enforces this, none at
/// all. Throws a SecretScanningError for a text that stays here.
class SecretScanningAIService : public AIServiceWrapper
{
public:
    using AIServiceWrapper::AIServiceWrapper;

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
};
