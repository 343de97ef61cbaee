#include "workflows/scheduler/TimeSchedule.h"

namespace {
/// Returns the first moment when clocks in this time zone show that time or have jumped past it. For QDateTime, a
/// skipped time is invalid, and a repeated one means the second occurrence.
QDateTime firstMomentAt(QDate day, QTime time, const QTimeZone& zone)
{
    const QDateTime wallTime(day, time, Qt::UTC);
    const int offsetBefore = zone.offsetFromUtc(wallTime.addDays(-1));
    for (const int offset : {offsetBefore, zone.offsetFromUtc(wallTime.addDays(1))}) {
        if (zone.offsetFromUtc(wallTime.addSecs(-offset)) == offset)
            return wallTime.addSecs(-offset);
    }
    return zone.nextTransition(wallTime.addDays(-1)).atUtc;
}
} // namespace

std::optional<QDateTime> TimeSchedule::nextFireDate(const QDateTime& now, const QTimeZone& zone) const
{
    const QTime time(hour, minute);
    const QDate today = now.toTimeZone(zone).date();
    for (QDate day = today; time.isValid() && day <= today.addDays(7); day = day.addDays(1)) {
        if (!daysOfWeek.isEmpty() && !daysOfWeek.contains(day.dayOfWeek() % 7 + 1))
            continue;
        if (const QDateTime moment = firstMomentAt(day, time, zone); moment > now)
            return moment;
    }
    return {};
}
