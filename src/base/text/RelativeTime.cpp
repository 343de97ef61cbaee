/*
 * Words the distance between two times as a phrase in the language of the default locale, by
 * picking the largest unit that fits and leaving the wording to ICU.
 */
#include "base/text/RelativeTime.h"

#include <algorithm>
#include <memory>
#include <QLocale>
#include <unicode/ureldatefmt.h>

namespace {

struct Unit
{
    qint64 seconds;
    URelativeDateTimeUnit unit;
};

// The order matters, because the first entry that fits is used. The last one starts at 0 seconds,
// so the search always finds an entry.
constexpr Unit units[] = {
    {365 * 86400, UDAT_REL_UNIT_YEAR}, {30 * 86400, UDAT_REL_UNIT_MONTH}, {7 * 86400, UDAT_REL_UNIT_WEEK},
    {86400, UDAT_REL_UNIT_DAY},        {3600, UDAT_REL_UNIT_HOUR},        {60, UDAT_REL_UNIT_MINUTE},
    {0, UDAT_REL_UNIT_SECOND},
};

} // namespace

QString relativeTime(const QDateTime& then, const QDateTime& now, RelativeTimeStyle style)
{
    const qint64 seconds = std::max<qint64>(0, then.secsTo(now));
    const Unit& unit = *std::ranges::find_if(units, [&](const Unit& unit) { return seconds >= unit.seconds; });
    // Less than a minute ago is "Now".
    const double count = unit.seconds ? double(seconds / unit.seconds) : 0;

    const bool isAlone = style == RelativeTimeStyle::alone;
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<URelativeDateTimeFormatter, decltype(&ureldatefmt_close)> formatter(
        ureldatefmt_open(QLocale().bcp47Name().toLatin1(), nullptr, isAlone ? UDAT_STYLE_SHORT : UDAT_STYLE_LONG,
                         isAlone ? UDISPCTX_CAPITALIZATION_FOR_STANDALONE : UDISPCTX_CAPITALIZATION_NONE, &status),
        &ureldatefmt_close);
    char16_t text[64];
    // A negative count means the past. The numeric form always gives a number, such as "1 day
    // ago", while the other one can turn 0 seconds into "now".
    const auto format = unit.seconds ? ureldatefmt_formatNumeric : ureldatefmt_format;
    const int length = format(formatter.get(), -count, unit.unit, text, int32_t(std::size(text)), &status);
    return U_SUCCESS(status) ? QString::fromUtf16(text, length) : QString();
}
