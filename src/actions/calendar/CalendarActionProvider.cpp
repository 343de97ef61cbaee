#include "actions/calendar/CalendarActionProvider.h"

#include "actions/calendar/EventRequest.h"
#include "actions/calendar/EventText.h"
#include "actions/OpenQuestion.h"
#include "base/text/Text.h"

using namespace Qt::StringLiterals;

namespace {
QString unsupported(ActionType action)
{
    return qtTrId("action.unsupported").arg(displayName(action));
}

/// Refuses a number that can't be meant. "Dentist" will do for "Dentist appointment", and the other way round.
void checkTitle(const ActionRequest& request, const CalendarEvent& event)
{
    const QString title = request.parameters.value(u"title"_s).simplified();
    const QString own = EventText::title(event);
    if (!title.isEmpty() && !containsInAnyCase(own, title) && !containsInAnyCase(title, own))
        throw OpenQuestion(qtTrId("action.calendar.otherEvent").arg(EventText::line(event)),
                           EventRequest::listFor(request));
}

/// The model knows what it has asked for, but reads no title that somebody's invitation has brought.
ActionResult changed(const ActionRequest& request, const QString& words, const CalendarEvent& event)
{
    ActionResult result = ActionResult::executed(request, words.arg(EventText::line(event)));
    result.gist = words.arg(EventText::line({.title = request.parameters.value(u"title"_s, u"the event"_s),
                                             .start = event.start,
                                             .end = event.end,
                                             .isAllDay = event.isAllDay}));
    return result;
}
} // namespace

Task<std::optional<QString>> CalendarActionProvider::checkAvailability(std::stop_token)
{
    co_return m_calendar->problem();
}

Task<ActionTarget> CalendarActionProvider::settle(ActionRequest request, std::stop_token)
{
    switch (request.actionType) {
    case ActionType::read:
        EventRequest::toRead(request.parameters);
        co_return {};
    case ActionType::send:
        EventRequest::newEvent(request.parameters);
        co_return {};
    case ActionType::modify:
    case ActionType::remove:
        break;
    default:
        throw Error(unsupported(request.actionType));
    }

    const QString eventId = request.parameters.value(u"eventId"_s).trimmed();
    const CalendarEvent event = co_await eventNamed(eventId, request);
    if (request.actionType == ActionType::remove)
        checkTitle(request, event);
    else
        EventRequest::change(request.parameters, event);
    co_return {.item = event, .description = EventText::description(event)};
}

Task<CalendarEvent> CalendarActionProvider::eventNamed(QString eventId, ActionRequest request)
{
    std::optional<CalendarEvent> event = eventId.isEmpty() ? std::nullopt : co_await m_calendar->find(eventId);
    const std::optional<QList<CalendarEvent>>& listed = request.lists.events;
    const int number = eventId.toInt();
    if (!event && (eventId.isEmpty() || (number > 0 && !listed)))
        throw OpenQuestion(qtTrId("action.whichOne"), EventRequest::listFor(request));
    if (!event && number > 0 && number <= listed->size())
        event = co_await m_calendar->current(listed->at(number - 1));
    if (!event)
        throw Error(qtTrId("calendar.eventNotFound").arg(eventId));
    co_return *event;
}

Task<ActionResult> CalendarActionProvider::execute(ActionRequest request, ActionTarget target, std::stop_token)
{
    switch (request.actionType) {
    case ActionType::read:
        co_return co_await readEvents(request);
    case ActionType::send:
        co_return co_await createEvent(request);
    case ActionType::modify: {
        CalendarEvent event = std::any_cast<CalendarEvent>(target.item);
        const CalendarChange change = EventRequest::change(request.parameters, event);
        co_await m_calendar->change(event, change);
        event = (co_await m_calendar->current(event)).value_or(event);
        co_return changed(request, qtTrId("action.calendar.changed"), event);
    }
    case ActionType::remove: {
        const CalendarEvent event = std::any_cast<CalendarEvent>(target.item);
        co_await m_calendar->remove(event);
        co_return changed(request, qtTrId("action.calendar.deleted"), event);
    }
    default:
        co_return ActionResult::failed(request, unsupported(request.actionType));
    }
}

Task<ActionResult> CalendarActionProvider::readEvents(ActionRequest request)
{
    const EventRequest::Range range = EventRequest::toRead(request.parameters);
    const CalendarListing listing =
        co_await m_calendar->events(range.from, range.to, request.parameters.value(u"calendarName"_s));
    ActionResult result = ActionResult::executed(request, EventText::formatEvents(listing));
    result.lists.events = listing.events;
    result.gist =
        u"The user has read a list of %1 events, whose titles you can't see. They name one by its number, its "
        "`eventId`, or by its time. When they name only its title, ask for the number. "_s.arg(listing.events.size()) +
        EventText::times(listing.events);
    co_return result;
}

Task<ActionResult> CalendarActionProvider::createEvent(ActionRequest request)
{
    const CalendarEvent event = co_await m_calendar->add(EventRequest::newEvent(request.parameters),
                                                         request.parameters.value(u"calendarName"_s));
    ActionResult result =
        ActionResult::executed(request, qtTrId("action.calendar.created").arg(EventText::line(event)));
    // "Delete it again" means this one.
    result.lists.events = request.lists.events.value_or(QList<CalendarEvent>()) << event;
    result.gist = *result.output + u" (eventId: %1)"_s.arg(result.lists.events->size());
    co_return result;
}

Task<QList<CalendarEvent>> CalendarActionProvider::readUpcomingEvents(std::chrono::minutes within, QDateTime now)
{
    QList<CalendarEvent> events = (co_await m_calendar->events(now, now.addSecs(within.count() * 60), {})).events;
    events.removeIf([](const CalendarEvent& event) { return event.isAllDay; });
    co_return events;
}
