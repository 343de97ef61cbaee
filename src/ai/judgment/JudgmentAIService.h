#pragma once

#include "ai/AIServiceWrapper.h"

#include <functional>

/// Asks a judge to check the answers of the features that the user chose for this. If the judge doesn't approve an
/// answer, throws a JudgmentError instead of returning it.
class JudgmentAIService : public AIServiceWrapper
{
public:
    /// Called for each answer. Returns null if there's no judge at the moment.
    using FindJudge = std::function<Task<std::shared_ptr<AIService>>()>;

    JudgmentAIService(std::shared_ptr<AIService> service, FindJudge findJudge);

    Task<AIReply> reply(QString text, FormattingContext context, std::stop_token stop) override;
    /// An answer can't be shown before it has been judged, so these answers are never streamed.
    bool canStream(const FormattingContext& context) const override;
    Task<AIReply> streamReply(QString text, FormattingContext context, PieceHandler onPiece,
                              std::stop_token stop) override;

private:
    const FindJudge m_findJudge;
};
