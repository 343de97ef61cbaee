#pragma once

#include "ai/AIServiceWrapper.h"

#include <functional>

/// Lets a judge look at the answers of those features that the user has chosen for it. An answer that isn't approved is
/// held back: a JudgmentError comes in its place.
class JudgmentAIService : public AIServiceWrapper
{
public:
    /// Called for each answer to judge; gives nothing when no judge can be had now.
    using FindJudge = std::function<Task<std::shared_ptr<AIService>>()>;

    JudgmentAIService(std::shared_ptr<AIService> service, FindJudge findJudge);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    /// An answer that is to be judged is held back until the verdict, so it is never streamed.
    bool canStream(const FormattingContext& context) const override;
    Task<AIReply> streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                              std::stop_token stop) override;

private:
    const FindJudge m_findJudge;
};
