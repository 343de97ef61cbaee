#pragma once

#include "ai/judgment/JudgmentVerdict.h"
#include "config/JudgmentPath.h"

#include <QString>

/// A verdict, with the request and the answer that it's about.
struct JudgmentResult
{
    JudgmentVerdict verdict = JudgmentVerdict::uncertain;
    QString reasoning;
    double confidence = 0; ///< from 0 to 1; also 0 if the judge didn't give a number
    QString originalPrompt;
    QString primaryOutput;
    JudgmentPath path = JudgmentPath::chat;

    bool operator==(const JudgmentResult&) const = default;
};
