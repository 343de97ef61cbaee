#pragma once

#include "base/EnumTable.h"

#include <QStringView>

/// What the judge thinks of an answer. A reply that can't be read counts as uncertain.
enum class JudgmentVerdict { approved, uncertain, rejected };

inline constexpr auto judgmentVerdictNames = enumTable<JudgmentVerdict, QStringView>({
    {JudgmentVerdict::approved, u"approved"},
    {JudgmentVerdict::uncertain, u"uncertain"},
    {JudgmentVerdict::rejected, u"rejected"},
});

constexpr QStringView name(JudgmentVerdict verdict)
{
    return judgmentVerdictNames[int(verdict)];
}

constexpr bool isProblem(JudgmentVerdict verdict)
{
    return verdict != JudgmentVerdict::approved;
}
