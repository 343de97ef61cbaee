/*
 * Converts between Qt's milliseconds since 1970 and seconds since `beginning`: 1.5 becomes
 * `beginning` + 1500 ms.
 */
#include "base/ReferenceDate.h"

#include <cmath>

namespace {
constexpr qint64 beginning = 978'307'200'000; // in milliseconds since 1970
}

double ReferenceDate::seconds(const QDateTime& date)
{
    return double(date.toMSecsSinceEpoch() - beginning) / 1000;
}

QDateTime ReferenceDate::date(double seconds)
{
    constexpr double tenThousandYears = 3e11;
    // Negated so that NaN is rejected, too. The limit also keeps `llround` within range.
    if (!(std::abs(seconds) < tenThousandYears))
        return {};
    return QDateTime::fromMSecsSinceEpoch(beginning + std::llround(seconds * 1000), Qt::UTC);
}
