#include "workflows/scheduler/TimeSchedule.h"

namespace {
/// The first moment at which the zone's clocks show that time or have jumped past it. QDateTime would call a skipped
/// time invalid, and take the second of a repeated one.
QDateTime firstMomentAt(QDate day, QTime time, const QTimeZone& zone)
{
    const QDateTime wall(day, time, Qt::UTC);
    const int offsetBefore = zone.offsetFromUtc(wall.addDays(-1));
    for (const int offset : {offsetBefore, zone.offsetFromUtc(wall.addDays(1))}) {
        if (zone.offsetFromUtc(wall.addSecs(-offset)) == offset)
            return wall.addSecs(-offset);
    }
    return zone.nextTransition(wall.addDays(-1)).atUtc;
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
