#pragma once

#include "ai/AIService.h"
#include "ai/judgment/JudgmentResult.h"

/// Comes in place of an answer that the judge doesn't approve. The user decides what becomes of the answer:
/// `JudgmentReviewWindowController::present`.
class JudgmentError : public Error
{
public:
    static JudgmentError rejected(JudgmentResult result, AIReply reply)
    {
        return {std::move(result), std::move(reply)};
    }

    const JudgmentResult result;
    const AIReply reply; ///< the answer as it came, with what it cost

private:
    JudgmentError(JudgmentResult result, AIReply reply)
        : Error(qtTrId("judgment.objection")), result(std::move(result)), reply(std::move(reply))
    {
    }
};
