#pragma once

#include "ai/judgment/Judge.h"

/// Collects the text of a relayed chat answer, and has the judge check it before the final frame is sent.
class JudgedChat
{
public:
    explicit JudgedChat(const QByteArray& requestBody);

    /// Adds the frame's text. Returns true for the final frame.
    bool addFrame(const QByteArray& line);

    /// Returns the final frame, with "judge_verdict" if the judge objects. The frame is unchanged if the judge
    /// approves, isn't available, fails, or takes longer than `patience`.
    Task<QByteArray> augmentedFinalFrame(QByteArray line, std::chrono::milliseconds patience,
                                         std::stop_token stop) const;

private:
    JudgmentRequest m_request;
};
