#include "actions/calendar/CalendarActionProvider.h"

#include "actions/ActionDate.h"
#include "actions/calendar/EventText.h"
#include "base/Error.h"

using namespace Qt::StringLiterals;

namespace {
QString unsupported(ActionType action)
{
    return qtTrId("action.unsupported").arg(displayName(action));
}

/// A text counts when its key is there, even empty; a date when it can be read.
CalendarChange changeBy(const ActionParameters& parameters)
{
    const auto text = [&](const QString& key) {
        return parameters.contains(key) ? std::optional(parameters[key]) : std::nullopt;
    };
    return {.title = text(u"title"_s),
            .start = parseDate(parameters[u"startDate"_s]),
            .end = parseDate(parameters[u"endDate"_s]),
            .location = text(u"location"_s),
            .notes = text(u"notes"_s)};
}
} // namespace

Task<std::optional<QString>> CalendarActionProvider::checkAvailability(std::stop_token)
{
    co_return m_calendar->problem();
}

Task<ActionTarget> CalendarActionProvider::settle(ActionRequest request, std::stop_token)
{
    const ActionType action = request.actionType;
    if (action == ActionType::read || action == ActionType::send)
        co_return {};
    if (action != ActionType::modify && action != ActionType::remove)
        throw Error(unsupported(action));

    const QString eventId = request.parameters.value(u"eventId"_s).trimmed();
    if (eventId.isEmpty())
        throw Error(qtTrId("action.calendar.missingEventId").arg(rawValue(action)));
    const std::optional<CalendarEvent> event = co_await eventNamed(eventId);
    if (!event)
        throw Error(qtTrId("calendar.eventNotFound").arg(eventId));
    co_return {.item = *event, .description = EventText::description(*event)};
}

Task<std::optional<CalendarEvent>> CalendarActionProvider::eventNamed(QString eventId)
{
    if (const std::optional<CalendarEvent> event = co_await m_calendar->find(eventId))
        co_return event;
    const int number = eventId.toInt();
    if (number < 1)
        co_return std::nullopt;
    const QList<CalendarEvent> listed = m_shown ? *m_shown : (co_await list({})).events;
    co_return number <= listed.size() ? co_await m_calendar->current(listed[number - 1]) : std::nullopt;
}

Task<ActionResult> CalendarActionProvider::execute(ActionRequest request, ActionTarget target, std::stop_token)
{
    switch (request.actionType) {
    case ActionType::read: {
        const CalendarListing listing = co_await list(request.parameters);
        m_shown = listing.events;
        co_return ActionResult::executed(request, EventText::formatEvents(listing));
    }
    case ActionType::send:
        co_return co_await createEvent(request);
    case ActionType::modify:
        co_await m_calendar->change(std::any_cast<CalendarEvent>(target.item), changeBy(request.parameters));
        co_return ActionResult::executed(request);
    case ActionType::remove:
        co_await m_calendar->remove(std::any_cast<CalendarEvent>(target.item));
        co_return ActionResult::executed(request);
    default:
        co_return ActionResult::failed(request, unsupported(request.actionType));
    }
}

Task<CalendarListing> CalendarActionProvider::list(ActionParameters parameters)
{
    constexpr qint64 longest = 100 * 366; // in days; keeps any number within the years that a date can have
    const qint64 days = std::min(parameters.value(u"days"_s).toLongLong(), longest);
    const QDateTime start = parseDate(parameters.value(u"startDate"_s)).value_or(QDate::currentDate().startOfDay());
    const QDateTime end = parseDate(parameters.value(u"endDate"_s)).value_or(start.addDays(days > 0 ? days : 7));
    return m_calendar->events(start, end, parameters.value(u"calendarName"_s));
}

Task<ActionResult> CalendarActionProvider::createEvent(ActionRequest request)
{
    const CalendarChange given = changeBy(request.parameters);
    if (given.title.value_or(QString()).isEmpty())
        co_return ActionResult::failed(request, qtTrId("action.calendar.missingTitle"));
    if (!given.start)
        co_return ActionResult::failed(request, qtTrId("action.calendar.missingStart"));
    co_await m_calendar->add({.title = *given.title,
                              .start = *given.start,
                              .end = given.end.value_or(given.start->addSecs(3600)),
                              .location = given.location.value_or(QString()),
                              .notes = given.notes.value_or(QString())},
                             request.parameters.value(u"calendarName"_s));
    co_return ActionResult::executed(request);
}

Task<QList<CalendarEvent>> CalendarActionProvider::readUpcomingEvents(std::chrono::minutes within, QDateTime now)
{
    QList<CalendarEvent> events = (co_await m_calendar->events(now, now.addSecs(within.count() * 60), {})).events;
    events.removeIf([](const CalendarEvent& event) { return event.isAllDay; });
    co_return events;
}
