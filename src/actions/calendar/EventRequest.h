#pragma once

#include "actions/ActionRequest.h"
#include "platform/Calendar.h"

/// What the parameters of a request for the calendar mean. Those that make no sense throw an Error.
namespace EventRequest {
struct Range
{
    QDateTime from;
    QDateTime to;
};
Range toRead(const ActionParameters& given);

CalendarEvent newEvent(const ActionParameters& given);
/// A new start alone moves the end along, and a day alone keeps the event's hours. "title" only names the event, and
/// notes go below its own. "clear" names the texts that go. May hold no change at all.
CalendarChange change(const ActionParameters& given, const CalendarEvent& event);

/// What makes a new event like this one, with the given changes.
ActionParameters copyOf(const CalendarEvent& event, const ActionParameters& given);

/// Lists the days among which an event must be that the request describes in words.
ActionRequest listFor(const ActionRequest& request);
} // namespace EventRequest
