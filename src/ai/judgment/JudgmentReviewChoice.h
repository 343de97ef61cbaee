#pragma once

#include <QString>

/// The user's decision about an answer that the judge didn't approve.
struct JudgmentReviewChoice
{
    enum Kind { acceptEdited, acceptAsIs, reject, retry };

    Kind kind;
    QString text = {}; ///< the user's version, only for `acceptEdited`

    bool operator==(const JudgmentReviewChoice&) const = default;
};
