#include "platform/linux/calendar/IcsRule.h"

#include <algorithm>
#include <libical/ical.h>
#include <QScopeGuard>
#include <span>

namespace {
constexpr int stepsForIterator = 10;

/// The years after which the calendar is the same again.
constexpr int cycle = 400;

template <size_t size> std::span<const short> valuesOf(const short (&part)[size])
{
    return {part, std::ranges::find(part, ICAL_RECURRENCE_ARRAY_MAX)};
}

auto iterate(const icalrecurrencetype& rule, const icaltimetype& first)
{
    return std::unique_ptr<icalrecur_iterator, decltype(&icalrecur_iterator_free)>(icalrecur_iterator_new(rule, first),
                                                                                   icalrecur_iterator_free);
}

/// After how many seconds a rule repeats itself; 0 for months and years, which differ in length.
qint64 periodOf(const icalrecurrencetype& rule)
{
    constexpr qint64 units[] = {1, 60, 3600, IcsTime::day, 7 * IcsTime::day};
    return rule.freq <= ICAL_WEEKLY_RECURRENCE ? units[rule.freq] * rule.interval : 0;
}

bool isGregorian(const icalrecurrencetype& rule)
{
    return !rule.rscale || qstricmp(rule.rscale, "gregorian") == 0;
}

/// Of a monthly or yearly rule.
int monthsApart(const icalrecurrencetype& rule)
{
    return rule.freq == ICAL_MONTHLY_RECURRENCE ? rule.interval : 12 * rule.interval;
}

/// 0 when their number differs or isn't known.
int datesInEachPeriod(const icalrecurrencetype& rule, const QByteArray& text)
{
    const int days = rule.freq == ICAL_WEEKLY_RECURRENCE ? int(valuesOf(rule.by_day).size()) : 0;
    return text.count("BY") > (days > 0 ? 1 : 0) ? 0 : std::max(1, days);
}

/// The last start before `from` with which a monthly or yearly rule has the same dates from then on.
IcsTime laterStart(const icalrecurrencetype& rule, const IcsTime& first, qint64 from)
{
    const icaltimetype start = first.toIcal();
    const icaltimetype end = first.at(from).toIcal();
    const int step = monthsApart(rule);
    for (int later = ((end.year - start.year) * 12 + end.month - start.month) / step * step - step; later > 0;
         later -= step) {
        icaltimetype date = start;
        date.year += (start.month - 1 + later) / 12;
        date.month = (start.month - 1 + later) % 12 + 1;
        if (date.day <= icaltime_days_in_month(date.month, date.year))
            return first.at(IcsTime::of(date).wall);
    }
    return first;
}

/// A rule that names weeks alone means the weekday of its start. Left to find that by itself, libical may read beyond
/// its table of days and crash.
void nameDayOfWeek(icalrecurrencetype& rule, const IcsTime& first)
{
    if (valuesOf(rule.by_week_no).empty() || !valuesOf(rule.by_day).empty() || !valuesOf(rule.by_month_day).empty() ||
        !valuesOf(rule.by_year_day).empty())
        return;
    rule.by_day[0] = short(icaltime_day_of_week(first.toIcal()));
    rule.by_day[1] = ICAL_RECURRENCE_ARRAY_MAX;
}

/// Whether a monthly or yearly rule has a date until `to`. It is asked for each month or year by itself.
bool hasDate(icalrecurrencetype rule, const IcsTime& first, qint64 to, int& steps)
{
    constexpr int firstGregorianYear = 1583; // what an earlier one has may never come again
    const int step = monthsApart(rule);
    // So far apart the months and years are all alike: the search for a date ends with the first.
    rule.interval = rule.freq == ICAL_MONTHLY_RECURRENCE ? 12 * 5 * cycle : 5 * cycle;
    icaltimetype date = first.toIcal();
    const int lastYear = first.at(to).toIcal().year;
    if (!valuesOf(rule.by_day).empty() || !valuesOf(rule.by_month_day).empty() || !valuesOf(rule.by_year_day).empty())
        date.day = 1; // otherwise it is the day of the rule's dates
    const auto months = valuesOf(rule.by_month);
    for (int month = date.month - 1; steps > 0; month += step) {
        date.month = month % 12 + 1;
        icaltimetype own = date;
        own.year += month / 12;
        if (own.year > lastYear)
            return false;
        while (own.year < firstGregorianYear)
            own.year += cycle;
        const bool isLeftOut = rule.freq == ICAL_MONTHLY_RECURRENCE && !months.empty() &&
                               std::ranges::find(months, date.month) == months.end();
        if (isLeftOut || own.day > icaltime_days_in_month(own.month, own.year))
            continue;
        steps -= stepsForIterator;
        if (iterate(rule, own))
            return true;
    }
    return false;
}

/// Years have cycles there, and leap months that come once in a thousand years.
bool surelyRecursInItsCalendar(const icalrecurrencetype& rule)
{
    const bool mayHaveLeapMonth = qstricmp(rule.rscale, "hebrew") == 0;
    const auto comesEachYear = [&](short month) {
        return mayHaveLeapMonth || !icalrecurrencetype_month_is_leap(month);
    };
    const auto months = valuesOf(rule.by_month);
    return periodOf(rule) == 0 && rule.interval == 1 && valuesOf(rule.by_day).empty() &&
           valuesOf(rule.by_year_day).empty() && valuesOf(rule.by_week_no).empty() &&
           valuesOf(rule.by_set_pos).empty() &&
           std::ranges::all_of(valuesOf(rule.by_month_day), [](short day) { return std::abs(day) < 30; }) &&
           (months.empty() || (rule.freq == ICAL_YEARLY_RECURRENCE && std::ranges::all_of(months, comesEachYear)));
}
} // namespace

IcsRule::Dates IcsRule::dates(const QByteArray& text, IcsTime first, qint64 from, qint64 to, const IcsZones& zones,
                              qsizetype limit, int& steps)
{
    icalrecurrencetype rule = icalrecurrencetype_from_string(text.constData());
    const std::unique_ptr<char, void (*)(void*)> scale(rule.rscale, free);
    nameDayOfWeek(rule, first);
    const qint64 asked = to;
    if (!icaltime_is_null_time(rule.until)) {
        const IcsTime until = IcsTime::of(rule.until);
        if (until.isDate)
            to = std::min(to, until.wall + IcsTime::day - 1);
        else
            to = std::min(to, until.zone.isEmpty() || first.isDate ? until.wall
                                                                   : zones.like(first, zones.instant(until)).wall);
    }
    if (to < from)
        return {{}, asked};

    const int share = steps / 10; // an odd rule leaves enough to those behind it
    steps -= share;
    int left = share - stepsForIterator;
    const auto giveBack = qScopeGuard([&] { steps += std::max(0, left); });

    // Counted here, so that the rule has room for an end.
    int count = std::exchange(rule.count, 0);
    const qint64 period = periodOf(rule);
    // What lies before the time in question needn't be walked through: many birthdays begin in 1604.
    const int datesInPeriod = count > 0 ? datesInEachPeriod(rule, text) : 0;
    if (period > 0 && (count == 0 || datesInPeriod > 0) && from - first.wall > period) {
        const qint64 skipped = (from - first.wall) / period - 1;
        first.wall += skipped * period;
        if (count > 0 && skipped * datesInPeriod >= count)
            return {{}, asked};
        count -= int(skipped * datesInPeriod);
    }
    if (period == 0 && count == 0 && isGregorian(rule))
        first = laterStart(rule, first, from);
    if (period > 0 && valuesOf(rule.by_month).empty() && valuesOf(rule.by_month_day).empty() &&
        valuesOf(rule.by_year_day).empty())
        rule.rscale = nullptr; // days and weeks are the same in every calendar
    const int stepsForDate = isGregorian(rule) ? 1 : 50;
    if (period == 0 || !isGregorian(rule)) {
        // libical ends earlier than in 1000 years.
        rule.interval = std::min<short>(rule.interval, rule.freq == ICAL_MONTHLY_RECURRENCE ? 12 * 1'000 : 1'000);
        if (!(isGregorian(rule) ? hasDate(rule, first, to, left) : surelyRecursInItsCalendar(rule)))
            return {{}, left > 0 ? asked : from - 1};
    }
    // libical walks through the periods that a rule leaves out within one call, which no count of its results can end.
    const qint64 end = period > 0 ? std::min(to, first.wall + period * left) : to;
    rule.until = first.at(end).toIcal();

    Dates dates{.end = first.wall};
    const auto iterator = iterate(rule, first.toIcal());
    for (int number = 1; left > 0 && dates.found.size() < limit; ++number) {
        const icaltimetype next = icalrecur_iterator_next(iterator.get());
        const bool isLast = icaltime_is_null_time(next);
        const qint64 wall = isLast ? end : IcsTime::of(next).wall;
        left -= period > 0 ? int(std::max<qint64>(1, (wall - dates.end) / period)) : stepsForDate;
        dates.end = wall;
        if (!isLast && wall >= from)
            dates.found.append(first.at(wall));
        if ((isLast && end == to) || number == count)
            dates.end = asked;
        if (isLast || number == count)
            break;
    }
    return dates;
}
