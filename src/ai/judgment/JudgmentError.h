#pragma once

#include "ai/AIService.h"
#include "ai/judgment/JudgmentResult.h"

/// Thrown instead of an answer that the judge didn't approve. `JudgmentReviewWindowController::present` lets the user
/// decide what happens to the answer.
class JudgmentError : public Error
{
public:
    static JudgmentError rejected(JudgmentResult result, AIReply reply)
    {
        return {std::move(result), std::move(reply)};
    }

    const JudgmentResult result;
    const AIReply reply; ///< the unchanged answer and its token counts

private:
    JudgmentError(JudgmentResult result, AIReply reply)
        : Error(qtTrId("judgment.objection")), result(std::move(result)), reply(std::move(reply))
    {
    }
};
