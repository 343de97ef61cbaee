/*
 * Converts between libical's times, the text of a property, and wall times, which count the
 * seconds that a clock shows as if it were in UTC. A wall time becomes a real instant only through
 * the offset of its zone, which comes from the file's own definition or from the system. A file's
 * zones have to be defined before its times are converted, because a name that is still unknown
 * gets the computer's local offset, as do times without a zone.
 */
#include "platform/linux/calendar/IcsTime.h"

#include "platform/linux/calendar/IcsRule.h"

#include <libical/ical.h>
#include <QFileInfo>
#include <QTimeZone>

using namespace Qt::StringLiterals;

namespace {
/// Invalid if the name is neither one of the system's zones nor one that Windows uses.
QTimeZone systemZone(const QByteArray& name)
{
    // Failed lookups are kept as invalid zones too, so each name costs at most one file check per
    // thread.
    thread_local QHash<QByteArray, QTimeZone> zones;
    auto found = zones.find(name);
    if (found == zones.end()) {
        const QByteArray translated = QTimeZone::windowsIdToDefaultIanaId(name);
        const QByteArray prefix = "/freeassociation.sourceforge.net/"; // used by GNOME's programs
        const QByteArray id = !translated.isEmpty()     ? translated
                              : name.startsWith(prefix) ? name.sliced(prefix.size())
                                                        : name;
        // Qt would accept almost any other word as a POSIX rule without an offset.
        const bool isListed =
            !id.contains("..") && QFileInfo(u"/usr/share/zoneinfo/"_s + QString::fromUtf8(id)).isFile();
        found = zones.insert(name, isListed ? QTimeZone(id) : QTimeZone());
    }
    return *found;
}

/// Removes rules with too many clock changes, because libical stores each change for centuries.
void removeExcessiveRules(icalcomponent* part, int& steps)
{
    constexpr int years = 10;
    constexpr int stepsForZone = 1'000; // libical may take this many steps for a rule
    icalproperty* const start = icalcomponent_get_first_property(part, ICAL_DTSTART_PROPERTY);
    const IcsTime first = start ? IcsTime::of(icalproperty_get_dtstart(start)) : IcsTime();
    // Collect the rules first, because libical keeps the position of this loop inside the
    // component that a removal changes.
    std::vector<icalproperty*> excessive;
    for (icalproperty* rule = icalcomponent_get_first_property(part, ICAL_RRULE_PROPERTY); rule;
         rule = icalcomponent_get_next_property(part, ICAL_RRULE_PROPERTY)) {
        const qint64 end = first.wall + years * 366 * IcsTime::secondsPerDay;
        const auto changes =
            IcsRule::dates(icalproperty_get_value_as_string(rule), first, first.wall, end, {}, 2 * years, steps);
        // A yearly clock change has about ten dates in ten years and stays. A monthly one reaches
        // the limit of 20 and is removed, as is a rule without dates or one for which too few
        // steps remain.
        if (changes.isEmpty() || changes.size() == 2 * years || steps < stepsForZone)
            excessive.push_back(rule);
        else
            steps -= stepsForZone;
    }
    for (icalproperty* rule : excessive) {
        icalcomponent_remove_property(part, rule);
        // Removal only detaches the property, so it has to be freed here.
        icalproperty_free(rule);
    }
}
} // namespace

IcsTime IcsTime::of(const icaltimetype& time, const char* zone)
{
    using namespace std::chrono;
    // Days count from 1970, so 01:00 on 2 January 1970 becomes 86,400 + 3,600 = 90,000 in any
    // zone.
    const sys_days date = year(time.year) / time.month / time.day;
    const qint64 midnight = date.time_since_epoch().count() * secondsPerDay;
    if (time.is_date)
        return {midnight, true};
    return {midnight + time.hour * 3600 + time.minute * 60 + time.second, false,
            icaltime_is_utc(time) ? "UTC"_ba : QByteArray(zone)};
}

icaltimetype IcsTime::toIcal() const
{
    icaltimetype time = icaltime_from_timet_with_zone(wall, isDate, nullptr);
    // Without a zone, libical calculates with what the clock shows, so a daily event at 09:00
    // stays at 09:00 when the clocks change.
    time.zone = nullptr;
    return time;
}

QByteArray IcsTime::toText() const
{
    const QDateTime clock = QDateTime::fromSecsSinceEpoch(wall, Qt::UTC);
    if (isDate)
        return ";VALUE=DATE:" + clock.toString(u"yyyyMMdd").toLatin1();
    const QByteArray value = ':' + clock.toString(u"yyyyMMdd'T'HHmmss").toLatin1();
    if (zone == "UTC")
        return value + 'Z';
    if (zone.isEmpty())
        return value;
    const bool needsQuotes = zone.contains(':') || zone.contains(';') || zone.contains(',');
    return ";TZID=" + (needsQuotes ? '"' + zone + '"' : zone) + value;
}

void IcsZones::define(icalcomponent* definition, int& steps)
{
    icalproperty* const id = icalcomponent_get_first_property(definition, ICAL_TZID_PROPERTY);
    const QByteArray name = id ? icalproperty_get_tzid(id) : "";
    if (name.isEmpty() || systemZone(name).isValid())
        return;
    const std::shared_ptr<icaltimezone> zone(icaltimezone_new(),
                                             [](icaltimezone* pointer) { icaltimezone_free(pointer, 1); });
    // The zone takes ownership of its component, and rules are removed from it, so it gets a copy.
    icalcomponent* const clone = icalcomponent_new_clone(definition);
    for (icalcomponent* part = icalcomponent_get_first_component(clone, ICAL_ANY_COMPONENT); part;
         part = icalcomponent_get_next_component(clone, ICAL_ANY_COMPONENT))
        removeExcessiveRules(part, steps);
    icaltimezone_set_component(zone.get(), clone);
    m_definitions.insert(name, zone); // libical lists a file's zones in reverse order, and the first definition wins
}

int IcsZones::offset(const QByteArray& zone, qint64 instant) const
{
    if (zone == "UTC")
        return 0;
    if (const auto defined = m_definitions.value(zone)) {
        constexpr int lastYear = 2100; // libical calculates every clock change until then
        icaltimetype time = IcsTime{instant}.toIcal();
        // An instant in 2150 thus gets the offset of the same date in 2100.
        time.year = std::min(time.year, lastYear);
        return icaltimezone_get_utc_offset_of_utc_time(defined.get(), &time, nullptr);
    }
    if (const QTimeZone timeZone = systemZone(zone); timeZone.isValid())
        return timeZone.offsetFromUtc(QDateTime::fromSecsSinceEpoch(instant, Qt::UTC));
    return QDateTime::fromSecsSinceEpoch(instant).offsetFromUtc();
}

QDateTime IcsZones::instant(const IcsTime& time) const
{
    // When the clocks change, some times exist twice or not at all. For those, the earlier offset applies (RFC 5545,
    // 3.3.5).
    const int earlierOffset = offset(time.zone, time.wall - IcsTime::secondsPerDay);
    const int currentOffset = offset(time.zone, time.wall - earlierOffset);
    // The new offset counts only if it also holds at the instant it leads to. Say the offset goes
    // from +1 to +2 hours at 01:00 UTC, so clocks jump from 02:00 to 03:00. For 04:00, +2 leads to
    // 02:00 UTC, where it holds. For the skipped 02:30, it leads to 00:30 UTC, where +1 still
    // holds, so the result is 01:30 UTC, which clocks show as 03:30.
    const bool hasChanged =
        currentOffset != earlierOffset && offset(time.zone, time.wall - currentOffset) == currentOffset;
    return QDateTime::fromSecsSinceEpoch(time.wall - (hasChanged ? currentOffset : earlierOffset), Qt::UTC);
}

IcsTime IcsZones::inZoneOf(const IcsTime& model, const QDateTime& instant) const
{
    // This direction needs no second try, because an instant has exactly one offset: 12:00 UTC at
    // +2 hours is 14:00.
    return model.at(instant.toSecsSinceEpoch() + offset(model.zone, instant.toSecsSinceEpoch()));
}
