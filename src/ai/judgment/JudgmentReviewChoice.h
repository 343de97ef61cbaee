#pragma once

#include <QString>

/// What the user decided about an answer that the judge doesn't approve.
struct JudgmentReviewChoice
{
    enum Kind { acceptEdited, acceptAsIs, reject, retry };

    Kind kind;
    QString text = {}; ///< the user's version, when it is `acceptEdited`

    bool operator==(const JudgmentReviewChoice&) const = default;
};
