#pragma once

#include "actions/ActionProvider.h"
#include "platform/Calendar.h"

/// Lists (`read`), creates (`send`), changes and deletes the user's events.
class CalendarActionProvider : public ActionProvider
{
public:
    explicit CalendarActionProvider(std::unique_ptr<Calendar> calendar) : m_calendar(std::move(calendar)) {}

    Task<std::optional<QString>> checkAvailability(std::stop_token stop) override;
    /// The item is the `CalendarEvent` that "eventId" names: by its id, or else by its number in the request's list. A
    /// new event is to be like it.
    Task<ActionTarget> settle(ActionRequest request, std::stop_token stop) override;
    /// For which calendar a new event is. The answer is kept.
    Task<ActionParameters> askForRest(ActionRequest request, std::stop_token stop) override;
    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) override;

    /// The events that are under way or begin within that time, without those that last all day, and without those
    /// that have neither guests nor notes, such as a reminder.
    Task<QList<CalendarEvent>> readUpcomingEvents(std::chrono::minutes within,
                                                  QDateTime now = QDateTime::currentDateTimeUtc());

private:
    Task<ActionTarget> settleNew(ActionRequest request);
    Task<CalendarEvent> eventNamed(QString eventId, ActionRequest request);
    Task<ActionResult> readEvents(ActionRequest request);
    Task<ActionResult> createEvent(ActionRequest request, ActionTarget target);

    const std::unique_ptr<Calendar> m_calendar;
};
