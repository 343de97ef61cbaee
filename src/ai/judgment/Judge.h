#pragma once

#include "ai/AIService.h"
#include "ai/judgment/JudgmentResult.h"

/// An answer for the judge to check, and the request that it answers.
struct JudgmentRequest
{
    QString appName; ///< the name of the judge's own request: "chat-judge"
    JudgmentPath path;
    QString originalPrompt;
    QString primaryOutput; ///< the answer, in the form that the user would see
    /// What the answering model knew about. The judge also gets that, except for personal information.
    Background background = Background::none;
    QStringList subjects = {};
};

/// Asks a second model to check an answer. Only throws if that model fails.
Task<JudgmentResult> review(JudgmentRequest request, std::shared_ptr<AIService> judge, std::stop_token stop = {});
