#include "platform/linux/calendar/IcsRule.h"

#include <algorithm>
#include <libical/ical.h>
#include <QScopeGuard>
#include <span>

namespace {
constexpr int stepsForIterator = 10;

/// The number of years after which the calendar repeats.
constexpr int yearsPerCycle = 400;

template <size_t size> std::span<const short> valuesOf(const short (&part)[size])
{
    return {part, std::ranges::find(part, ICAL_RECURRENCE_ARRAY_MAX)};
}

auto iterate(const icalrecurrencetype& rule, const icaltimetype& first)
{
    return std::unique_ptr<icalrecur_iterator, decltype(&icalrecur_iterator_free)>(icalrecur_iterator_new(rule, first),
                                                                                   icalrecur_iterator_free);
}

/// The length of a rule's interval in seconds. It's 0 for months and years, because their length varies.
qint64 periodOf(const icalrecurrencetype& rule)
{
    constexpr qint64 units[] = {1, 60, 3600, IcsTime::secondsPerDay, 7 * IcsTime::secondsPerDay};
    return rule.freq <= ICAL_WEEKLY_RECURRENCE ? units[rule.freq] * rule.interval : 0;
}

bool isGregorian(const icalrecurrencetype& rule)
{
    return !rule.rscale || qstricmp(rule.rscale, "gregorian") == 0;
}

/// The interval of a monthly or yearly rule, in months.
int monthsApart(const icalrecurrencetype& rule)
{
    return rule.freq == ICAL_MONTHLY_RECURRENCE ? rule.interval : 12 * rule.interval;
}

/// How many dates the rule has in each interval. It's 0 if the number varies or isn't known.
int datesPerPeriod(const icalrecurrencetype& rule, const QByteArray& text)
{
    const int days = rule.freq == ICAL_WEEKLY_RECURRENCE ? int(valuesOf(rule.by_day).size()) : 0;
    return text.count("BY") > (days > 0 ? 1 : 0) ? 0 : std::max(1, days);
}

/// A later start for a monthly or yearly rule that results in the same dates from `from` on.
IcsTime laterStart(const icalrecurrencetype& rule, const IcsTime& first, qint64 from)
{
    const icaltimetype start = first.toIcal();
    const icaltimetype end = first.at(from).toIcal();
    const int step = monthsApart(rule);
    for (int monthsLater = ((end.year - start.year) * 12 + end.month - start.month) / step * step - step;
         monthsLater > 0; monthsLater -= step) {
        icaltimetype date = start;
        date.year += (start.month - 1 + monthsLater) / 12;
        date.month = (start.month - 1 + monthsLater) % 12 + 1;
        if (date.day <= icaltime_days_in_month(date.month, date.year))
            return first.at(IcsTime::of(date).wall);
    }
    return first;
}

/// If a rule has only week numbers, it means the weekday of its start. Set that explicitly: libical may otherwise read
/// past the end of its table of days and crash.
void nameDayOfWeek(icalrecurrencetype& rule, const IcsTime& first)
{
    if (valuesOf(rule.by_week_no).empty() || !valuesOf(rule.by_day).empty() || !valuesOf(rule.by_month_day).empty() ||
        !valuesOf(rule.by_year_day).empty())
        return;
    rule.by_day[0] = short(icaltime_day_of_week(first.toIcal()));
    rule.by_day[1] = ICAL_RECURRENCE_ARRAY_MAX;
}

/// Whether a monthly or yearly rule has a date up to `to`. Checks each month or year separately.
bool hasDate(icalrecurrencetype rule, const IcsTime& first, qint64 to, int& steps)
{
    constexpr int firstGregorianYear = 1583; // earlier years had other leap days, which may never come again
    const int step = monthsApart(rule);
    // With such a long interval, all months or years are alike, so libical stops searching after the first.
    rule.interval = rule.freq == ICAL_MONTHLY_RECURRENCE ? 12 * 5 * yearsPerCycle : 5 * yearsPerCycle;
    icaltimetype date = first.toIcal();
    const int lastYear = first.at(to).toIcal().year;
    if (!valuesOf(rule.by_day).empty() || !valuesOf(rule.by_month_day).empty() || !valuesOf(rule.by_year_day).empty())
        date.day = 1; // otherwise, the start's day is also the day of the rule's dates
    const auto months = valuesOf(rule.by_month);
    for (int month = date.month - 1; steps > 0; month += step) {
        date.month = month % 12 + 1;
        icaltimetype candidate = date;
        candidate.year += month / 12;
        if (candidate.year > lastYear)
            return false;
        while (candidate.year < firstGregorianYear)
            candidate.year += yearsPerCycle;
        const bool isLeftOut = rule.freq == ICAL_MONTHLY_RECURRENCE && !months.empty() &&
                               std::ranges::find(months, date.month) == months.end();
        if (isLeftOut || candidate.day > icaltime_days_in_month(candidate.month, candidate.year))
            continue;
        steps -= stepsForIterator;
        if (iterate(rule, candidate))
            return true;
    }
    return false;
}

/// Whether the rule is certain to have further dates in its own calendar. Other calendars have cycles of years, and
/// leap months that may come once in a thousand years.
bool alwaysRecurs(const icalrecurrencetype& rule)
{
    const bool mayHaveLeapMonth = qstricmp(rule.rscale, "hebrew") == 0;
    const auto recursYearly = [&](short month) { return mayHaveLeapMonth || !icalrecurrencetype_month_is_leap(month); };
    const auto months = valuesOf(rule.by_month);
    return periodOf(rule) == 0 && rule.interval == 1 && valuesOf(rule.by_day).empty() &&
           valuesOf(rule.by_year_day).empty() && valuesOf(rule.by_week_no).empty() &&
           valuesOf(rule.by_set_pos).empty() &&
           std::ranges::all_of(valuesOf(rule.by_month_day), [](short day) { return std::abs(day) < 30; }) &&
           (months.empty() || (rule.freq == ICAL_YEARLY_RECURRENCE && std::ranges::all_of(months, recursYearly)));
}
} // namespace

QList<IcsTime> IcsRule::dates(const QByteArray& text, IcsTime first, qint64 from, qint64 to, const IcsZones& zones,
                              qsizetype limit, int& steps)
{
    icalrecurrencetype rule = icalrecurrencetype_from_string(text.constData());
    const std::unique_ptr<char, void (*)(void*)> scale(rule.rscale, free);
    nameDayOfWeek(rule, first);
    if (!icaltime_is_null_time(rule.until)) {
        const IcsTime until = IcsTime::of(rule.until);
        if (until.isDate)
            to = std::min(to, until.wall + IcsTime::secondsPerDay - 1);
        else
            to = std::min(to, until.zone.isEmpty() || first.isDate ? until.wall
                                                                   : zones.inZoneOf(first, zones.instant(until)).wall);
    }
    if (to < from)
        return {};

    const int share = steps / 10; // even after a strange rule, enough steps are left for the next ones
    steps -= share;
    int stepsLeft = share - stepsForIterator;
    const auto returnStepsLeft = qScopeGuard([&] { steps += std::max(0, stepsLeft); });

    // Count the dates here, because libical supports either a count or an end, and the end is needed below.
    int count = std::exchange(rule.count, 0);
    const qint64 period = periodOf(rule);
    // Skip everything before the requested time: many birthdays start in 1604.
    const int datesInPeriod = count > 0 ? datesPerPeriod(rule, text) : 0;
    if (period > 0 && (count == 0 || datesInPeriod > 0) && from - first.wall > period) {
        const qint64 skippedPeriods = (from - first.wall) / period - 1;
        first.wall += skippedPeriods * period;
        if (count > 0 && skippedPeriods * datesInPeriod >= count)
            return {};
        count -= int(skippedPeriods * datesInPeriod);
    }
    if (period == 0 && count == 0 && isGregorian(rule))
        first = laterStart(rule, first, from);
    if (period > 0 && valuesOf(rule.by_month).empty() && valuesOf(rule.by_month_day).empty() &&
        valuesOf(rule.by_year_day).empty())
        rule.rscale = nullptr; // days and weeks are the same in all calendars
    const int stepsForDate = isGregorian(rule) ? 1 : 50;
    if (period == 0 || !isGregorian(rule)) {
        // libical stops searching before it has covered that many years.
        rule.interval = std::min<short>(rule.interval, rule.freq == ICAL_MONTHLY_RECURRENCE ? 12 * 1'000 : 1'000);
        if (!(isGregorian(rule) ? hasDate(rule, first, to, stepsLeft) : alwaysRecurs(rule)))
            return {};
    }
    // In a single call, libical may go through many intervals that a rule leaves out. Limiting the number of results
    // doesn't stop that, but an end does.
    const qint64 end = period > 0 ? std::min(to, first.wall + period * stepsLeft) : to;
    rule.until = first.at(end).toIcal();

    QList<IcsTime> dates;
    qint64 previous = first.wall;
    const auto iterator = iterate(rule, first.toIcal());
    for (int number = 1; stepsLeft > 0 && dates.size() < limit; ++number) {
        const icaltimetype next = icalrecur_iterator_next(iterator.get());
        const bool isLast = icaltime_is_null_time(next);
        const qint64 wall = isLast ? end : IcsTime::of(next).wall;
        stepsLeft -= period > 0 ? int(std::max<qint64>(1, (wall - previous) / period)) : stepsForDate;
        previous = wall;
        if (!isLast && wall >= from)
            dates.append(first.at(wall));
        if (isLast || number == count)
            break;
    }
    return dates;
}
