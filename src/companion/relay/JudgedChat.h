#pragma once

#include "ai/judgment/Judge.h"

/// Follows the frames of a relayed chat answer, and has the judge look at it before the final one goes out.
class JudgedChat
{
public:
    explicit JudgedChat(const QByteArray& requestBody);

    /// Notes the frame's text. True for the final frame.
    bool follow(const QByteArray& line);

    /// The final frame, with "judge_verdict" when the judge objects. It stays as it came when the judge approves, is
    /// missing, fails, or takes longer than `patience`.
    Task<QByteArray> augmentedFinalFrame(QByteArray line, std::chrono::milliseconds patience,
                                         std::stop_token stop) const;

private:
    JudgmentRequest m_request;
};
