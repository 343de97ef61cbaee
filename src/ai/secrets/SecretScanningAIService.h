#pragma once

#include "ai/AIServiceWrapper.h"

/// Doesn't send text with secrets to a model unless the user agrees. If the organization enforces scanning, such text
/// is never sent. Throws a SecretScanningError if the text isn't sent.
class SecretScanningAIService : public AIServiceWrapper
{
public:
    using AIServiceWrapper::AIServiceWrapper;

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
};
