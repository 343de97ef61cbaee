/*
 * Turns a VEVENT that libical has parsed into plain values, and lists the starts of an event or
 * series. `read` accepts the properties in any order, so it settles the end only after the loop,
 * and the reminders after that, because they can depend on the length. `startsBetween` merges the
 * event's own start, its added dates, and the dates of its rules into one sorted list. It compares
 * wall times in the time zone of the start.
 */
#include "platform/linux/calendar/IcsEvent.h"

#include "platform/linux/calendar/IcsRule.h"

#include <libical/ical.h>

using namespace Qt::StringLiterals;

namespace {
IcsTime timeOf(icalproperty* property, const icaltimetype& value)
{
    // The time zone's name is a parameter of the property. Without one, as in a plain date or a
    // UTC time, null is passed on.
    icalparameter* const zone = icalproperty_get_first_parameter(property, ICAL_TZID_PARAMETER);
    return IcsTime::of(value, zone ? icalparameter_get_tzid(zone) : nullptr);
}

IcsTime timeOf(icalproperty* property)
{
    // This getter accepts both dates and dates with a time, so all-day events work as well.
    return timeOf(property, icalvalue_get_datetimedate(icalproperty_get_value(property)));
}

CalendarAttendee attendeeOf(icalproperty* property)
{
    icalparameter* const name = icalproperty_get_first_parameter(property, ICAL_CN_PARAMETER);
    const QString url = QString::fromUtf8(icalproperty_get_attendee(property));
    const QString scheme = u"mailto:"_s;
    // An attendee whose URL has another scheme keeps the name, but gets no address.
    return {.name = name ? QString::fromUtf8(icalparameter_get_cn(name)) : QString(),
            .address = url.startsWith(scheme, Qt::CaseInsensitive) ? url.sliced(scheme.size()) : QString()};
}

/// Seconds from the start to the reminder. Returns nothing if the reminder sends an email, or has a fixed date.
std::optional<qint64> reminderOf(icalcomponent* alarm, qint64 length)
{
    icalproperty* const action = icalcomponent_get_first_property(alarm, ICAL_ACTION_PROPERTY);
    icalproperty* const trigger = icalcomponent_get_first_property(alarm, ICAL_TRIGGER_PROPERTY);
    // A reminder without an ACTION is skipped like one of an unsupported kind.
    const icalproperty_action kind = action ? icalproperty_get_action(action) : ICAL_ACTION_NONE;
    if (!trigger || (kind != ICAL_ACTION_DISPLAY && kind != ICAL_ACTION_AUDIO))
        return {};
    const icaltriggertype time = icalproperty_get_trigger(trigger);
    icalparameter* const relation = icalproperty_get_first_parameter(trigger, ICAL_RELATED_PARAMETER);
    const bool isFromEnd = relation && icalparameter_get_related(relation) == ICAL_RELATED_END;
    if (!icaltime_is_null_time(time.time))
        return {};
    // With RELATED=END, the offset counts from the end. In an event of 3600 seconds, 600 seconds
    // before the end is 3000 seconds after the start.
    return icaldurationtype_as_int(time.duration) + (isFromEnd ? length : 0);
}
} // namespace

std::optional<IcsEvent> IcsEvent::read(icalcomponent* component)
{
    IcsEvent event;
    std::optional<IcsTime> start;
    std::optional<IcsTime> end;
    std::optional<qint64> duration;
    for (icalproperty* property = icalcomponent_get_first_property(component, ICAL_ANY_PROPERTY); property;
         property = icalcomponent_get_next_property(component, ICAL_ANY_PROPERTY)) {
        // If a property that can have only one value is repeated, the last one wins. Rules, dates,
        // and attendees are collected.
        switch (icalproperty_isa(property)) {
        case ICAL_UID_PROPERTY:
            event.uid = QString::fromUtf8(icalproperty_get_uid(property));
            break;
        case ICAL_RECURRENCEID_PROPERTY:
            event.recurrenceId = timeOf(property);
            break;
        case ICAL_STATUS_PROPERTY:
            event.isCancelled = icalproperty_get_status(property) == ICAL_STATUS_CANCELLED;
            break;
        case ICAL_DTSTART_PROPERTY:
            start = timeOf(property);
            break;
        case ICAL_DTEND_PROPERTY:
            end = timeOf(property);
            break;
        case ICAL_DURATION_PROPERTY:
            duration = icaldurationtype_as_int(icalproperty_get_duration(property));
            break;
        case ICAL_RRULE_PROPERTY:
            event.rules.append(icalproperty_get_value_as_string(property));
            break;
        case ICAL_RDATE_PROPERTY: {
            const icaldatetimeperiodtype date = icalproperty_get_rdate(property);
            // An RDATE can be a period instead of a time. Only its start is used, so the
            // occurrence gets the usual length of the event.
            event.addedDates.append(timeOf(property, icaltime_is_null_time(date.time) ? date.period.start : date.time));
            break;
        }
        case ICAL_EXDATE_PROPERTY:
            event.excludedDates.append(timeOf(property));
            break;
        case ICAL_SUMMARY_PROPERTY:
            event.title = QString::fromUtf8(icalproperty_get_summary(property));
            break;
        case ICAL_LOCATION_PROPERTY:
            event.location = QString::fromUtf8(icalproperty_get_location(property));
            break;
        case ICAL_DESCRIPTION_PROPERTY:
            event.notes = QString::fromUtf8(icalproperty_get_description(property));
            break;
        case ICAL_ATTENDEE_PROPERTY:
            event.attendees.append(attendeeOf(property));
            break;
        default:
            break;
        }
    }
    if (!start)
        return {};
    event.start = *start;
    // DTEND takes precedence over DURATION. With neither, the event ends when it starts.
    event.end = end.value_or(start->at(start->wall + duration.value_or(0)));
    // The end of an all-day event is the day after its last day. A date of March 10 without an
    // end, or with the same date as its end, therefore ends on March 11.
    if (start->isDate && event.end.wall <= start->wall)
        event.end = start->at(start->wall + IcsTime::secondsPerDay);
    for (icalcomponent* alarm = icalcomponent_get_first_component(component, ICAL_VALARM_COMPONENT); alarm;
         alarm = icalcomponent_get_next_component(component, ICAL_VALARM_COMPONENT)) {
        if (const auto reminder = reminderOf(alarm, event.end.wall - event.start.wall))
            event.reminders.append(*reminder);
    }
    // The ID is built from the start and the title with a fixed seed, so that reading the same
    // event again gives the same ID.
    if (event.uid.isEmpty()) // a UID is required, but missing in some exports
        event.uid = u"%1-%2"_s.arg(start->wall).arg(qHash(event.title, 0));
    return event;
}

QList<IcsTime> IcsEvent::startsBetween(qint64 from, qint64 to, const IcsZones& zones, qsizetype limit, int& steps) const
{
    QList<IcsTime> starts;
    // The event's own start counts even if no rule produces it. Both limits of the range are
    // inclusive.
    if (from <= start.wall && start.wall <= to)
        starts.append(start);
    if (!repeats())
        return starts;
    for (const IcsTime& added : addedDates) {
        // Wall times are only comparable within one zone. If the series is in Berlin, an added
        // 08:00 UTC in winter becomes 9:00.
        const IcsTime date = added.zone == start.zone ? added : zones.inZoneOf(start, zones.instant(added));
        if (from <= date.wall && date.wall <= to)
            starts.append(date);
    }
    // Rules begin at the event's start. The added dates are handled before this line, because they
    // may be earlier.
    from = std::max(from, start.wall);
    for (const QByteArray& rule : rules)
        starts.append(IcsRule::dates(rule, start, from, to, zones, limit, steps));
    // A rule usually produces the event's own start again. `unique` only removes neighbors, so the
    // list has to be sorted first.
    std::ranges::sort(starts, {}, &IcsTime::wall);
    starts.erase(std::ranges::unique(starts, {}, &IcsTime::wall).begin(), starts.end());
    // Cutting after the sorting keeps the earliest starts. Without `min`, a shorter list would be
    // filled up with empty times.
    starts.resize(std::min(starts.size(), limit));
    return starts;
}
