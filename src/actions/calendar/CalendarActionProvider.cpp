/*
 * Reads, adds, changes and deletes calendar events for a model's requests. `resolve` works out
 * which event is meant, or fills in the details of a new one, and throws if it can't. `execute`
 * then takes the event from the target instead of searching again, and `askForMissingDetails`
 * supplies a calendar if a new event still has none. An `eventId` is usually a position in
 * `request.lists.events`, counted from 1. Results carry the updated list, so that a later request
 * can use the same numbers.
 */
#include "actions/calendar/CalendarActionProvider.h"

#include "actions/ActionDate.h"
#include "actions/calendar/DefaultCalendar.h"
#include "actions/calendar/EventRequest.h"
#include "actions/calendar/EventText.h"
#include "actions/OpenQuestion.h"
#include "base/text/Text.h"
#include "base/text/Words.h"
#include "ui/windows/Alert.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
const QString calendarKey = u"calendarName"_s;

QString unsupportedMessage(ActionType action)
{
    return qtTrId("action.unsupported").arg(displayName(action));
}

/// "Dentist" matches "Dentist Dr. Weber", and vice versa.
bool mayReferTo(const QString& title, const QString& eventTitle)
{
    return containsIgnoringCase(eventTitle, title) || containsIgnoringCase(title, eventTitle);
}

bool mayReferTo(const ActionRequest& request, const CalendarEvent& event)
{
    // The title is simplified, so extra spaces or line breaks from the model don't prevent a
    // match.
    return mayReferTo(request.parameters.value(u"title"_s).simplified(), EventText::title(event));
}

/// "Dentist appointment" and "Dentist Dr. Weber" have a word in common.
bool haveCommonWord(const QString& title, const QString& eventTitle)
{
    // Single characters don't count as words, because two titles would too easily share one.
    // `\p{M}` keeps combining accents inside a word. Parts of words are enough for a match, so
    // "Zahn" and "Zahnarzt" have a word in common.
    static const QRegularExpression word(uR"([\p{L}\p{M}\p{N}]{2,})"_s, QRegularExpression::UseUnicodePropertiesOption);
    for (const QRegularExpressionMatch& one : word.globalMatch(title)) {
        for (const QRegularExpressionMatch& other : word.globalMatch(eventTitle)) {
            if (mayReferTo(one.captured(), other.captured()))
                return true;
        }
    }
    return false;
}

/// Whether the event's title has all words of the request. "Ann" doesn't mean "Joanna's birthday".
bool hasAllWords(const QString& title, const QString& eventTitle)
{
    const QStringList words = wordsIn(title);
    // Without words, the count would be 0 of 0 and every event would match, so the title is
    // searched for as plain text instead.
    return words.isEmpty() ? containsIgnoringCase(eventTitle, title) // "1:1"
                           : countShared(words, wordsIn(eventTitle)) == words.size();
}

/// Whether the words may mean the event if no other event has all of them: "Zahnarzt" for "Zahnarzttermin", or "yoga
/// class" for "Yoga".
bool hasSimilarWords(const QString& title, const QString& eventTitle)
{
    // Shorter words begin too many unrelated ones, as "art" does with "article".
    constexpr qsizetype minLength = 4;
    const QStringList words = wordsIn(title);
    const QStringList eventWords = wordsIn(eventTitle);
    const auto beginsEventWord = [&](const QString& word) {
        return word.size() >= minLength &&
               std::ranges::any_of(eventWords, [&](const QString& other) { return other.startsWith(word); });
    };
    // The first half looks for the request's words in the event, the second for the event's words
    // in the request. The second has no minimum length, because it needs whole words. `all_of` is
    // true for an empty list, so without the first check, a title without words would match every
    // event.
    return (!words.isEmpty() && std::ranges::all_of(words, beginsEventWord)) ||
           (!eventWords.isEmpty() && hasAllWords(eventTitle, title));
}

/// The events that the user may mean by this title.
QList<CalendarEvent> eventsMeantBy(const QString& title, const QList<CalendarEvent>& events)
{
    // The order matters: similar words only count if no event has all the words. If there are
    // events called "Yoga" and "Yogalates", the title "Yoga" finds only the first.
    for (const auto& mayBeMeant : {hasAllWords, hasSimilarWords}) {
        QList<CalendarEvent> found = events;
        found.removeIf([&](const CalendarEvent& event) { return !mayBeMeant(title, event.title); });
        if (!found.isEmpty())
            return found;
    }
    return {};
}

/// Whether the number isn't in the user's list. Small models sometimes make one up, or write "unknown".
bool hasInventedNumber(const ActionRequest& request)
{
    // `toInt` returns 0 for a missing number or for text, so both count as invented. In a list of
    // 3 events, 1 to 3 are valid, while 0, 4 and "unknown" aren't. If there's no list, no number
    // is valid.
    const int number = request.parameters.value(u"eventId"_s).toInt();
    return number < 1 || number > request.lists.events.value_or(QList<CalendarEvent>()).size();
}

/// Refuses a number if its title belongs to a different event in the list. If the title doesn't match any event, it may
/// be a translation ("Zahnarzt"), so the user is asked.
void checkTitle(const ActionRequest& request, const CalendarEvent& event)
{
    const QString title = request.parameters.value(u"title"_s).simplified();
    if (mayReferTo(request, event) || haveCommonWord(title, event.title))
        return;
    // At this point, the title doesn't fit the chosen event. Suppose the number stands for "Yoga",
    // but the title is "Dentist": if the list also has "Dentist Dr. Weber", the number is probably
    // wrong and the request is refused. If nothing in the list contains the title, the event is
    // accepted, and `resolve` adds a doubt.
    if (std::ranges::any_of(request.lists.events.value_or(QList<CalendarEvent>()),
                            [&](const CalendarEvent& each) { return containsIgnoringCase(each.title, title); }))
        throw OpenQuestion(qtTrId("action.calendar.otherEvent").arg(EventText::line(event)),
                           EventRequest::listFor(request));
}

// Used by `resolve`, so that a pointless change is refused early, and again by `execute`, which
// works out the change from the parameters that it's given.
CalendarChange changeOf(const ActionRequest& request, const CalendarEvent& event)
{
    const CalendarChange change = EventRequest::change(request.parameters, event);
    if (change.changes(event))
        return change;
    // The details that are given match the event already, so an earlier request has probably been
    // carried out. That answer would be misleading if the request also names a calendar or
    // attendees, which aren't among these details, so it then gets the general message.
    const bool hasDetails = change.title || change.start || change.end || change.location || change.notes;
    const bool wantsMore =
        !request.parameters.value(calendarKey).isEmpty() || !request.parameters.value(u"attendees"_s).isEmpty();
    // The event is on the second line, because the model only gets to read the first one.
    if (hasDetails && !wantsMore)
        throw OpenQuestion(qtTrId("action.calendar.alreadyChanged").arg(EventText::line(event)));
    throw Error(qtTrId("action.calendar.nothingToChange"));
}

/// The end as `endAfter` corrects it, so that the user approves the right one. Empty if it's right or missing.
ActionParameters correctedEnd(const ActionParameters& parameters, const QDateTime& start)
{
    const QString text = parameters.value(u"endDate"_s);
    // An end that is only a day, or can't be read, is passed to `endAfter` as an invalid date.
    const QDateTime end = isDateOnly(text) ? QDateTime() : parseDate(text).value_or(QDateTime());
    const QDateTime corrected = endAfter(start, end);
    return corrected == end ? ActionParameters() : ActionParameters{{u"endDate"_s, corrected.toString(Qt::ISODate)}};
}

/// Adds an event to the user's list. If the list has an earlier version of the event, updates it. Returns its
/// number.
qsizetype addToList(const CalendarEvent& event, QList<CalendarEvent>& listed)
{
    // The first comparison finds an event whose title or time has changed. The second finds one
    // that has a new identity but is otherwise the same, for example because it was deleted and
    // put back.
    auto listEntry = std::ranges::find_if(listed, [&](const CalendarEvent& each) {
        return std::tie(each.file, each.id, each.occurrence) == std::tie(event.file, event.id, event.occurrence) ||
               std::tie(each.title, each.start, each.end) == std::tie(event.title, event.start, event.end);
    });
    // New events go to the end and known ones are replaced in place, so numbers that the model has
    // already seen keep their meaning. In a list of 3, a new event becomes number 4, while a
    // changed second event stays number 2.
    if (listEntry == listed.end())
        listEntry = listed.insert(listEntry, event);
    *listEntry = event;
    return listEntry - listed.begin() + 1;
}

/// The model doesn't get to see the title, which may come from somebody else's invitation. It gets a number instead, so
/// that it can refer to the event later, even if it was deleted.
ActionResult resultFor(const ActionRequest& request, const QString& text, const CalendarEvent& event)
{
    ActionResult result = ActionResult::executed(text.arg(EventText::line(event)));
    result.lists.events = request.lists.events.value_or(QList<CalendarEvent>());
    const CalendarEvent untitled{
        .title = u"the event"_s, .start = event.start, .end = event.end, .isAllDay = event.isAllDay};
    // `addToList` changes the result's list and returns the number in it, so the list must have
    // been copied from the request before this.
    result.gist =
        text.arg(EventText::line(untitled)) + u" (eventId: %1)."_s.arg(addToList(event, *result.lists.events));
    return result;
}

/// Returns the listed event that the new one should be a copy of, or nothing if the request doesn't refer to one.
std::optional<CalendarEvent> similarEventFor(const ActionRequest& request)
{
    const QList<CalendarEvent> listedEvents = request.lists.events.value_or(QList<CalendarEvent>());
    const qsizetype number = request.parameters.value(u"eventId"_s).toInt();
    // The range is checked first, because the title is compared with the event at that position.
    // If the title doesn't fit, the number is probably wrong, and the new event isn't based on any
    // other.
    const bool canUse = number > 0 && number <= listedEvents.size() && mayReferTo(request, listedEvents[number - 1]);
    return canUse ? std::optional(listedEvents[number - 1]) : std::nullopt;
}
} // namespace

Task<std::optional<QString>> CalendarActionProvider::checkAvailability(std::stop_token)
{
    co_return m_calendar->problem();
}

Task<ActionTarget> CalendarActionProvider::resolve(ActionRequest request, std::stop_token)
{
    switch (request.actionType) {
    case ActionType::read:
        EventRequest::rangeFor(request.parameters);
        co_return {};
    case ActionType::send:
        co_return co_await resolveNewEvent(request);
    case ActionType::modify:
    case ActionType::remove:
        break;
    default:
        throw Error(unsupportedMessage(request.actionType));
    }

    const QString eventId = request.parameters.value(u"eventId"_s).trimmed();
    const CalendarEvent event = co_await findEvent(eventId, request);
    // The number alone may lead to the wrong event, so it's compared with the title before
    // anything else is done with the event.
    checkTitle(request, event);
    co_await m_calendar->checkChangeable(event);
    ActionTarget target{.item = event, .description = EventText::description(event)};
    if (request.actionType == ActionType::modify) {
        const CalendarChange change = changeOf(request, event);
        // The end has to fit the start that the event will have, which is its present one if the
        // request doesn't move it.
        target.parameters = correctedEnd(request.parameters, change.start.value_or(event.start));
        const QString calendar = request.parameters.value(calendarKey);
        // A request may name the calendar that the event is already in. Any other calendar would
        // mean moving the event, which is refused. Both sides are names that come from the
        // calendar, so the request's own spelling isn't compared.
        if (!calendar.isEmpty() &&
            co_await m_calendar->calendarNamed(calendar) != co_await m_calendar->calendarOf(event))
            throw Error(qtTrId("action.calendar.nothingToChange"));
    }
    // The user gets a warning if the event was found without a number, if the number isn't in the
    // list, or if the title doesn't fit. For example, number 7 in a list of 3 is ignored and the
    // event is found by its title. An `eventId` that is the event's real id isn't a reason for
    // doubt.
    if (eventId.isEmpty() || (hasInventedNumber(request) && event.id != eventId) || !mayReferTo(request, event))
        target.doubts << qtTrId("action.maybeAnother");
    co_return target;
}

Task<ActionTarget> CalendarActionProvider::resolveNewEvent(ActionRequest request)
{
    ActionTarget target;
    // The first calendar in this list that accepts events is used. The calendar of a similar event
    // goes before the default one, so that a copy ends up next to its original.
    QStringList preferredCalendars{defaultCalendar()()};
    if (const std::optional<CalendarEvent> similarEvent = similarEventFor(request)) {
        // `createEvent` takes the identity of the original from here, because the parameters below
        // clear the `eventId`.
        target.item = *similarEvent;
        target.parameters = EventRequest::copyOf(*similarEvent, request.parameters);
        target.parameters.insert(u"eventId"_s, {}); // fields that the user clears later must stay empty
        preferredCalendars.prepend(co_await m_calendar->calendarOf(*similarEvent));
    }
    // This only changes the local copy, so that the end and the calendar are worked out from the
    // copied details too. The caller gets those details through `target.parameters`.
    request.parameters.insert(target.parameters);
    target.parameters.insert(correctedEnd(request.parameters, EventRequest::newEvent(request.parameters).start));
    const QStringList writableCalendars = co_await m_calendar->calendarsForEvents();
    preferredCalendars.removeIf([&](const QString& calendar) { return !writableCalendars.contains(calendar); });
    QString calendar = request.parameters.value(calendarKey);
    if (calendar.isEmpty())
        calendar = preferredCalendars.value(0);
    try {
        if (!calendar.isEmpty()) // otherwise, the user is asked after a policy has allowed the request
            target.parameters.insert(calendarKey, co_await m_calendar->calendarNamed(calendar));
    } catch (const Error& error) {
        throw OpenQuestion(error.message());
    }
    co_return target;
}

Task<ActionParameters> CalendarActionProvider::askForMissingDetails(ActionRequest request, std::stop_token stop)
{
    if (request.actionType != ActionType::send || !request.parameters.value(calendarKey).isEmpty())
        co_return {};
    QString question;
    // `co_await` isn't allowed in a catch block, so the message is kept and the user is asked
    // further down. If they don't choose, the message becomes the question for the model.
    try {
        co_return {{calendarKey, co_await m_calendar->calendarNamed({})}};
    } catch (const Error& error) {
        question = error.message();
    }
    QList<std::pair<QString, QString>> answers;
    // In a button's text, a single & marks a keyboard shortcut, so "R&D" would lose its &. Only
    // the text is changed; the answer keeps the calendar's real name.
    for (const QString& calendar : co_await m_calendar->calendarsForEvents())
        answers.append({calendar, QString(calendar).replace(u'&', u"&&"_s)});
    std::optional<QString> chosenCalendar;
    if (!answers.isEmpty())
        chosenCalendar = co_await askToChoose<QString>({.title = qtTrId("action.calendar.choose.title"),
                                                        .message = qtTrId("action.calendar.choose.message"),
                                                        .hasNoDefault = true,
                                                        .avoidsFocus = true},
                                                       answers, nullptr, stop);
    // Reached without a choice if the window was closed, or if there's no calendar to offer.
    if (!chosenCalendar)
        throw OpenQuestion(question);
    // `resolveNewEvent` looks at this default next time, so the user isn't asked again as long as
    // the calendar accepts events.
    defaultCalendar().set(*chosenCalendar);
    co_return {{calendarKey, *chosenCalendar}};
}

Task<CalendarEvent> CalendarActionProvider::findEvent(QString eventId, ActionRequest request)
{
    // The text is tried as the calendar's own id first, then as a number in the list, and finally
    // the title is used.
    std::optional<CalendarEvent> event = eventId.isEmpty() ? std::nullopt : co_await m_calendar->find(eventId);
    const int number = eventId.toInt();
    if (!event && !hasInventedNumber(request)) {
        // `hasInventedNumber` has ruled out a missing list and a number outside it, so this access
        // is valid. The listed event may be out of date, so its current version is fetched.
        event = co_await m_calendar->current(request.lists.events->at(number - 1));
        // Stops here instead of searching by title, which might find a different event with the
        // same name.
        if (!event)
            throw OpenQuestion(qtTrId("action.calendar.gone"));
    }
    if (!event)
        event = co_await eventByTitle(request);
    // If there's no usable number or no list, the user can still say which event they mean. A
    // number beyond the end of the list, such as 9 of 3, is reported as not found.
    if (!event && (number < 1 || !request.lists.events))
        throw OpenQuestion(qtTrId("action.whichOne"), EventRequest::listFor(request));
    if (!event)
        throw Error(qtTrId("calendar.eventNotFound").arg(eventId));
    co_return *event;
}

Task<std::optional<CalendarEvent>> CalendarActionProvider::eventByTitle(ActionRequest request)
{
    const QString title = request.parameters.value(u"title"_s).simplified();
    if (title.isEmpty())
        co_return std::nullopt;
    const std::optional<QDateTime> date = parseDate(request.parameters.value(u"startDate"_s));
    // When deleting, a date limits the search to that local day, whatever the time, so a wrong
    // hour doesn't hide the event. Without a readable date, all days count.
    const auto meantAmong = [&](QList<CalendarEvent> events) {
        events.removeIf([&](const CalendarEvent& event) {
            return date && request.actionType == ActionType::remove && // for a change, the date is the new one
                   event.start.toLocalTime().date() != date->toLocalTime().date();
        });
        return eventsMeantBy(title, events);
    };
    // Searches the same period as the list that comes with the question in `findEvent`, so the
    // user can find each of the possible events there.
    const EventRequest::Range range = EventRequest::rangeFor(EventRequest::listFor(request).parameters);
    const QList<CalendarEvent> near = meantAmong((co_await m_calendar->events(range.from, range.to, {})).events);
    // One match is the answer. With two, such as a "Yoga" on Monday and another on Thursday,
    // nothing is returned, so that no event is picked by chance.
    if (!near.isEmpty())
        co_return near.size() == 1 ? std::optional(near.first()) : std::nullopt;
    // The user isn't asked which one of the later events they mean, because the list doesn't include them.
    const QList<CalendarEvent> later =
        meantAmong((co_await m_calendar->events(range.to, range.to.addDays(90), {})).events);
    co_return later.isEmpty() ? std::nullopt : std::optional(later.first());
}

Task<ActionResult> CalendarActionProvider::execute(ActionRequest request, ActionTarget target, std::stop_token)
{
    switch (request.actionType) {
    case ActionType::read:
        co_return co_await readEvents(request);
    case ActionType::send:
        co_return co_await createEvent(request, target);
    case ActionType::modify: {
        // Needs the target from `resolve`: `any_cast` throws if the target has no event.
        const CalendarEvent event = std::any_cast<CalendarEvent>(target.item);
        const CalendarChange change = changeOf(request, event);
        co_await m_calendar->change(event, change);
        // Reads the event again, so that the result and the list have its new details, or keeps
        // the old ones if it can't be found. The gist also states the previous dates, because the
        // list entry may have been overwritten by then.
        ActionResult result = resultFor(request, qtTrId("action.calendar.changed"),
                                        (co_await m_calendar->current(event)).value_or(event));
        *result.output += EventText::reminders(change.reminders);
        *result.gist += u" Before, it had "_s + EventText::dates(event) + EventText::reminders(change.reminders);
        co_return result;
    }
    case ActionType::remove: {
        const CalendarEvent event = std::any_cast<CalendarEvent>(target.item);
        co_await m_calendar->remove(event);
        // The deleted event stays in the list under its number, because `similarEventFor` needs it
        // there if the event is to be put back.
        ActionResult result = resultFor(request, qtTrId("action.calendar.deleted"), event);
        *result.gist += u" To put it back, propose send with this eventId and nothing else."_s;
        co_return result;
    }
    default:
        co_return ActionResult::failed(unsupportedMessage(request.actionType));
    }
}

Task<ActionResult> CalendarActionProvider::readEvents(ActionRequest request)
{
    const EventRequest::Range range = EventRequest::rangeFor(request.parameters);
    CalendarListing listing = co_await m_calendar->events(range.from, range.to, request.parameters.value(calendarKey));
    const QString title = request.parameters.value(EventRequest::mentionedTitle).simplified();
    // The title only narrows the list if it fits something. If 2 of 5 events match, those 2 are
    // shown; if none do, all 5 are.
    if (const QList<CalendarEvent> meant = eventsMeantBy(title, listing.events); !title.isEmpty() && !meant.isEmpty())
        listing.events = meant;
    ActionResult result = ActionResult::executed(EventText::formatEvents(listing));
    // This must be the same list that the user sees, after narrowing and in the same order,
    // because later requests refer to positions in it.
    result.lists.events = listing.events;
    result.gist =
        u"The user has read a list of %1 events, but you can't see their titles. They refer to an event by its "
        "number, which is its `eventId`, or by its time. If they mention only the title, leave out the eventId. "_s.arg(
            listing.events.size()) +
        EventText::times(listing.events);
    co_return result;
}

Task<ActionResult> CalendarActionProvider::createEvent(ActionRequest request, ActionTarget target)
{
    CalendarEvent newEvent = EventRequest::newEvent(request.parameters);
    // With a pointer, `any_cast` returns null instead of throwing, since most new events aren't
    // based on another. Only the identity is taken from the original; the other details come from
    // the parameters, which the user may have edited.
    if (const auto* const similarEvent = std::any_cast<CalendarEvent>(&target.item)) {
        newEvent.id = similarEvent->id;
        newEvent.occurrence = similarEvent->occurrence;
        newEvent.file = similarEvent->file;
    }
    // The result is built from the event that `add` returns, so the list has the event as it was
    // stored and not as it was requested.
    const CalendarEvent event = co_await m_calendar->add(newEvent, request.parameters.value(calendarKey));
    ActionResult result = resultFor(request, qtTrId("action.calendar.created"), event);
    const QString calendar = qtTrId("action.calendar.inCalendar").arg(co_await m_calendar->calendarOf(event));
    const QString reminders = EventText::reminders(newEvent.reminders);
    *result.output += u'\n' + calendar + reminders;
    *result.gist += u' ' + calendar + reminders;
    co_return result;
}

Task<QList<CalendarEvent>> CalendarActionProvider::readUpcomingEvents(std::chrono::minutes within, QDateTime now)
{
    QList<CalendarEvent> events = (co_await m_calendar->events(now, now.addSecs(within.count() * 60), {})).events;
    // Keeps events that have a time and either attendees or notes. A meeting with attendees but no
    // notes stays, while a bare reminder with neither is dropped.
    events.removeIf([](const CalendarEvent& event) {
        return event.isAllDay || (event.attendees.isEmpty() && event.notes.isEmpty());
    });
    co_return events;
}
