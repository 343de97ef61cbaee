#pragma once

#include <QStringView>

/// What the judge thinks of an answer. Uncertain is also what a reply that can't be read counts as.
enum class JudgmentVerdict { approved, uncertain, rejected };

inline constexpr QStringView judgmentVerdictNames[] = {u"approved", u"uncertain", u"rejected"};

constexpr QStringView name(JudgmentVerdict verdict)
{
    return judgmentVerdictNames[int(verdict)];
}

constexpr bool isProblem(JudgmentVerdict verdict)
{
    return verdict != JudgmentVerdict::approved;
}
