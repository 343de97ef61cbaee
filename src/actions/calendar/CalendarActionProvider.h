#pragma once

#include "actions/ActionProvider.h"
#include "platform/Calendar.h"

/// Lists (`read`), creates (`send`), changes, and deletes events in the user's calendars.
class CalendarActionProvider : public ActionProvider
{
public:
    explicit CalendarActionProvider(std::unique_ptr<Calendar> calendar) : m_calendar(std::move(calendar)) {}

    Task<std::optional<QString>> checkAvailability(std::stop_token stop) override;
    /// The target's item is the `CalendarEvent` that "eventId" refers to, either by ID or by its number in the
    /// request's list. For a new event, it's the event to copy.
    Task<ActionTarget> resolve(ActionRequest request, std::stop_token stop) override;
    /// Asks which calendar a new event belongs in. The answer is saved.
    Task<ActionParameters> askForMissingDetails(ActionRequest request, std::stop_token stop) override;
    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) override;

    /// Returns events that are in progress or begin within this time. Leaves out all-day events, and those with neither
    /// guests nor notes, such as reminders.
    Task<QList<CalendarEvent>> readUpcomingEvents(std::chrono::minutes within,
                                                  QDateTime now = QDateTime::currentDateTimeUtc());

private:
    Task<ActionTarget> resolveNewEvent(ActionRequest request);
    Task<CalendarEvent> findEvent(QString eventId, ActionRequest request);
    /// Finds an event by its title: the only one of the coming days, or else the next one. Returns nothing if several
    /// of the coming days' events may be meant. The words may mean another event, so the user has to approve it.
    Task<std::optional<CalendarEvent>> eventByTitle(ActionRequest request);
    Task<ActionResult> readEvents(ActionRequest request);
    Task<ActionResult> createEvent(ActionRequest request, ActionTarget target);

    const std::unique_ptr<Calendar> m_calendar;
};
