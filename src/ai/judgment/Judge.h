#pragma once

#include "ai/AIService.h"
#include "ai/judgment/JudgmentResult.h"

/// What a judge is asked about.
struct JudgmentRequest
{
    QString appName; ///< of the judge's own request, such as "chat-judge"
    JudgmentPath path;
    QString originalPrompt;
    QString primaryOutput; ///< as the user would see it
    /// What the answer may rest on. The judge reads the same knowledge, but nothing personal.
    Background background = Background::none;
    QStringList subjects = {};
};

/// Has a second model check an answer. Fails only when that model does.
Task<JudgmentResult> review(JudgmentRequest request, std::shared_ptr<AIService> judge, std::stop_token stop = {});
