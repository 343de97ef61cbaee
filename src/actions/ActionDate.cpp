/*
 * Reads strictly formatted ISO dates, moves an event's end to the next day if it falls shortly
 * after midnight, and formats dates in the user's locale.
 */
#include "actions/ActionDate.h"

#include <QLocale>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

std::optional<QDateTime> parseDate(const QString& text)
{
    static const QRegularExpression pattern(
        uR"(\A\d{4}-\d\d-\d\d([T ]\d\d:\d\d(:\d\d(\.\d+)?)?(Z|[+-]\d\d:?\d\d)?)?\z)"_s);
    const QString time = text.trimmed();
    const QDateTime date =
        pattern.match(time).hasMatch() ? QDateTime::fromString(time, Qt::ISODateWithMs) : QDateTime();
    // Text that doesn't match the pattern and impossible days such as 2025-02-30 both end here. A
    // skipped clock time still has a valid date, so it goes on.
    if (!date.date().isValid())
        return {};
    // Converting it moves a time that the clocks skip: 02:30 becomes 03:30.
    return date.isValid() ? date : QDateTime::fromMSecsSinceEpoch(date.toMSecsSinceEpoch());
}

bool isDateOnly(const QString& text)
{
    return text.trimmed().size() == 10 && parseDate(text);
}

QDateTime endAfter(const QDateTime& start, const QDateTime& end)
{
    constexpr qint64 longest = 12 * 3600; // in seconds; if it's longer, the model has probably confused AM and PM
    const QDateTime nextDay = end.addDays(1);
    // 22:00 to 02:00 becomes four hours, so the end moves. 15:00 to 14:00 would become 23 hours,
    // so it stays as it is.
    const bool isOnNextDay = end < start && start < nextDay && start.secsTo(nextDay) <= longest;
    return isOnNextDay ? nextDay : end;
}

QString displayDate(const QDateTime& date)
{
    // Convert before splitting, because the local day can differ from the day in the original time
    // zone.
    const QDateTime local = date.toLocalTime();
    return displayDay(local.date()) + u", "_s + QLocale().toString(local.time(), QLocale::ShortFormat);
}

QString displayDay(QDate day)
{
    return QLocale().toString(day, QLocale::LongFormat);
}
