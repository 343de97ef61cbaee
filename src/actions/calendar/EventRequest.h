#pragma once

#include "actions/ActionRequest.h"
#include "platform/Calendar.h"

/// Interprets the parameters of calendar requests. Throws an Error if they don't make sense.
namespace EventRequest {
/// The period for a list of events.
struct Range
{
    QDateTime from;
    QDateTime to;
};
Range rangeFor(const ActionParameters& parameters);

CalendarEvent newEvent(const ActionParameters& parameters);
/// Returns what the request changes about the event. If only the start is new, the end moves with it. If only the day
/// is new, the event stays at the same time. "title" only identifies the event. Notes are added below the existing
/// ones. "clear" lists the text fields to delete. The result may not contain any changes.
CalendarChange change(const ActionParameters& parameters, const CalendarEvent& event);

/// Returns the parameters for a new event that is like this one, with the given changes.
ActionParameters copyOf(const CalendarEvent& event, const ActionParameters& parameters);

/// Limits a list to events with a similar title, if there are any. Only Quorin sets this parameter: a model may use
/// "title" for the word "meeting" in "Which meetings do I have?"
inline const QString mentionedTitle = QStringLiteral("mentionedTitle");
/// Returns a request to list the events that the user may mean, on the days that probably include it.
ActionRequest listFor(const ActionRequest& request);
} // namespace EventRequest
