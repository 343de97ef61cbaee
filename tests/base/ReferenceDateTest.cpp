/*
 * Checks conversions between dates and seconds since the start of 2001 in UTC.
 */
#include "base/ReferenceDate.h"

#include <cmath>
#include <gtest/gtest.h>

TEST(ReferenceDateTest, PreservesMillisecondsInAnyTimeZone)
{
    const std::pair<const char*, double> dates[] = {
        {"2001-01-01T00:00:00.000Z", 0},
        {"2000-12-31T23:59:58.999Z", -1.001},
        {"2026-03-02T16:07:09.123+01:00", 794'156'829.123},
    };
    for (const auto& [text, seconds] : dates) {
        const auto date = QDateTime::fromString(QLatin1String(text), Qt::ISODateWithMs);
        EXPECT_DOUBLE_EQ(ReferenceDate::seconds(date), seconds) << text;
        // QDateTime compares moments, so 16:07 at +01:00 equals the 15:07 UTC that comes back.
        EXPECT_EQ(ReferenceDate::date(seconds), date) << text;
        EXPECT_EQ(ReferenceDate::date(seconds).timeSpec(), Qt::UTC);
    }
}

TEST(ReferenceDateTest, RejectsInvalidNumbers)
{
    // The last number is finite, but far too large for a count of milliseconds in 64 bits.
    for (double seconds : {std::nan(""), HUGE_VAL, -1e300})
        EXPECT_FALSE(ReferenceDate::date(seconds).isValid()) << seconds;
}
