#pragma once

#include "platform/linux/calendar/IcsTime.h"

/// The dates of an RRULE or EXRULE, which may be an odd or hostile one.
namespace IcsRule {
/// All that the rules of one file may take together, some 5 µs each.
constexpr int mostSteps = 500'000;

struct Dates
{
    QList<IcsTime> found = {};
    qint64 end = 0; ///< up to which wall time none is missing
};

/// Those between two wall times, at most `limit`. `steps` are left for the file, a tenth of them for this rule.
Dates dates(const QByteArray& rule, IcsTime first, qint64 from, qint64 to, const IcsZones& zones, qsizetype limit,
            int& steps);
} // namespace IcsRule
