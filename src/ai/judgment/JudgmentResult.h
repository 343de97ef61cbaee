#pragma once

#include "ai/judgment/JudgmentVerdict.h"
#include "config/JudgmentPath.h"

#include <QString>

/// A verdict, and the request and answer that it is about.
struct JudgmentResult
{
    JudgmentVerdict verdict = JudgmentVerdict::uncertain;
    QString reasoning;
    double confidence = 0; ///< from 0 to 1; 0 also when the judge named none
    QString originalPrompt;
    QString primaryOutput;
    JudgmentPath path = JudgmentPath::chat;

    bool operator==(const JudgmentResult&) const = default;
};
