/*
 * Runs the calendar provider against .ics files in a temporary folder and checks both the text it
 * returns and what ends up in the files. Most steps go through the fixture's run(), which passes
 * the same numbered lists to each call, so an event that was created or read can be addressed
 * later by its number. Other tests call resolve() or askForMissingDetails() directly to see when
 * the provider has doubts or asks. Expected times are those of Berlin, including its change to
 * daylight saving time.
 */
#include "actions/calendar/CalendarActionProvider.h"

#include "actions/OpenQuestion.h"
#include "actions/Outcome.h"
#include "base/Files.h"
#include "support/ShownAlert.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QRegularExpression>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {
struct CalendarActionProviderTest : testing::Test
{
    static void SetUpTestSuite()
    {
        // Expected texts contain local times, so the zone is fixed: 14:00Z in January has to read
        // 15:00. tzset() makes the C library take up the changed variable.
        qputenv("TZ", "Europe/Berlin");
        tzset();
    }

    // Must be declared before the provider, whose initializer already needs the path.
    QTemporaryDir folder;
    CalendarActionProvider provider{Calendar::inFolder(folder.path())};
    // Carries the event numbers from one call to the next. Assigning {} forgets the numbers but
    // leaves the files alone.
    NumberedLists lists;

    /// The outcome without seconds, because only some versions of Qt show them in the tests' locale.
    std::string run(ActionType action, const ActionParameters& parameters)
    {
        // The lookbehind requires a comma, a blank and a time in front, so "2025, 15:00:00"
        // becomes "2025, 15:00" while a plain "15:00" keeps its minutes.
        static const QRegularExpression seconds(uR"((?<=, \d\d:\d\d):00)"_s);
        return QString::fromStdString(outcomeOf(provider, action, parameters, lists)).remove(seconds).toStdString();
    }

    void create(const QString& title, const QDateTime& start, const QString& calendar = {})
    {
        ASSERT_THAT(
            run(ActionType::send,
                {{u"title"_s, title}, {u"startDate"_s, start.toString(Qt::ISODate)}, {u"calendarName"_s, calendar}}),
            StartsWith("Created: " + title.toStdString()));
    }

    // Noon keeps the events well away from midnight, so that day filters give clear results.
    static QDateTime inDays(int days) { return {QDate::currentDate().addDays(days), QTime(12, 0)}; }
};
} // namespace

TEST_F(CalendarActionProviderTest, ListsEventDetails)
{
    // Covers the fallbacks: no SUMMARY gives "Untitled", the end comes from start plus DURATION,
    // 201 characters of notes are cut to 200 plus dots, and an attendee without name or mail
    // address is "unknown".
    writeFile(folder.filePath(u"Work.ics"_s),
              "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:a\nDTSTART:20250115T140000Z\nDURATION:PT30M\nLOCATION:Room 1\n"
              "DESCRIPTION:" +
                  QByteArray(201, 'n') +
                  "\nATTENDEE;CN=Anna:MAILTO:anna@x.org\nATTENDEE:tel:1\n"
                  "END:VEVENT\nEND:VCALENDAR\n");
    EXPECT_EQ(run(ActionType::read, {{u"startDate"_s, u"2025-01-09T00:00:00.5Z"_s}}),
              "**Upcoming Events:**\n\n**1.** Untitled\n   Start: Wednesday, 15 January 2025, 15:00\n"
              "   End: Wednesday, 15 January 2025, 15:30\n   Location: Room 1\n   Notes: " +
                  std::string(200, 'n') + "...\n   Attendees: Anna <anna@x.org>, unknown <unknown>\n");
    // DTEND of an all-day event is the first day after it. The trip until 20250101 therefore ends
    // on 31 December, and the holiday without DTEND gets no end line.
    writeFile(folder.filePath(u"Days.ics"_s),
              "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:b\nSUMMARY:Holiday\nDTSTART;VALUE=DATE:20241229\nEND:VEVENT\n"
              "BEGIN:VEVENT\nUID:c\nSUMMARY:Trip\nDTSTART;VALUE=DATE:20241230\nDTEND;VALUE=DATE:20250101\nEND:VEVENT\n"
              "END:VCALENDAR\n");
    EXPECT_EQ(run(ActionType::read, {{u"startDate"_s, u"2024-12-28T00:00:00"_s}}),
              "**Upcoming Events:**\n\n**1.** Holiday\n   Start: Sunday, 29 December 2024\n\n"
              "**2.** Trip\n   Start: Monday, 30 December 2024\n   End: Tuesday, 31 December 2024\n");
    // Without a start date the events of past years are out of range, so the answer names the
    // calendars instead, taken from the file names.
    EXPECT_EQ(run(ActionType::read, {}), "No events found in the specified date range.\n\nCalendars: Days, Work");
    writeFile(QDir::homePath() + u"/.thunderbird/profiles.ini"_s, {});
    for (const QString& day : {u"2024-12-28"_s, QString()}) // with and without events
        EXPECT_THAT(run(ActionType::read, {{u"startDate"_s, day}}), HasSubstr("can't use Thunderbird's own calendar"));

    // A file that breaks off in the middle is reported by name and doesn't make the whole request
    // fail.
    writeFile(folder.filePath(u"Cut.ics"_s), "BEGIN:VCALENDAR\nBEGIN:VEV");
    EXPECT_THAT(run(ActionType::read, {}), HasSubstr("Unreadable calendar files (1): Cut.ics"));
}

TEST_F(CalendarActionProviderTest, FiltersEventsByDaysAndCalendar)
{
    // Subfolders count as calendars too, and their names match regardless of case: "home" below
    // means Home.
    QDir(folder.path()).mkdir(u"Home"_s);
    QDir(folder.path()).mkdir(u"Work"_s);
    create(u"Dentist"_s, inDays(2), u"home"_s);
    create(u"Review"_s, inDays(4), u"Work"_s);
    // Three days include the event in two days but not the one in four.
    EXPECT_THAT(run(ActionType::read, {{u"days"_s, u"3"_s}}), AllOf(HasSubstr("Dentist"), Not(HasSubstr("Review"))));
    // The largest signed 64-bit number must not overflow when the end of the range is calculated.
    EXPECT_THAT(run(ActionType::read, {{u"calendarName"_s, u"Work"_s}, {u"days"_s, u"9223372036854775807"_s}}),
                AllOf(HasSubstr("Review"), Not(HasSubstr("Dentist"))));
}

TEST_F(CalendarActionProviderTest, AsksWhichCalendarGetsNewEvents)
{
    const auto write = [this](const QString& file, const QByteArray& start) {
        // The start text brings its own separator, a colon here, because DTSTART may have
        // parameters before its value.
        writeFile(folder.filePath(file), "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:u\nDTSTART" + start +
                                             "\nRRULE:FREQ=YEARLY\nEND:VEVENT\nEND:VCALENDAR\n");
    };
    const ActionParameters lunch{{u"title"_s, u"Lunch"_s}, {u"startDate"_s, inDays(2).toString(Qt::ISODate)}};
    const auto calendarOf = [&](const QString& name) {
        ActionParameters parameters = lunch;
        parameters.insert(u"calendarName"_s, name);
        // Takes what follows the last calendar label. If the label is missing, section() returns
        // the whole text, which is how the error message for Moon can be checked below.
        return QString::fromStdString(run(ActionType::send, parameters)).section(u"\nCalendar: "_s, -1).toStdString();
    };
    write(u"x7/1.ics"_s, ":20240101T090000");
    writeFile(folder.filePath(u"x7/displayname"_s), "Private\n");
    // No name is enough while there is a single calendar. Otherwise both the display name and the
    // folder name work, in either case.
    for (const QString& name : {u""_s, u"private"_s, u"X7"_s})
        EXPECT_EQ(calendarOf(name), "Private");
    EXPECT_THAT(calendarOf(u"Moon"_s), HasSubstr("no calendar named Moon. You have: Private."));

    lists = {};
    // A second calendar makes the request ambiguous, so from here on the provider has to ask.
    write(u"family/1.ics"_s, ":20300101T090000");
    const ActionRequest request{.actionType = ActionType::send, .parameters = lunch};
    Task<ActionParameters> dismissed = provider.askForMissingDetails(request, {});
    // The alert appears while the task is still pending. It has to be answered before the task is
    // awaited, because the task can't finish without an answer.
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"Cancel"_s);
    EXPECT_THROW(await(std::move(dismissed)), OpenQuestion);
    Task<ActionParameters> answered = provider.askForMissingDetails(request, {});
    ASSERT_TRUE(waitUntil(shownAlert));
    press(u"Private"_s);
    // The answer comes back as the calendarName parameter, as if the request had contained it.
    EXPECT_EQ(await(std::move(answered)).value(u"calendarName"_s), u"Private"_s);
    // After that answer, a request without a name goes to Private although there are two
    // calendars.
    EXPECT_EQ(calendarOf({}), "Private");
    EXPECT_EQ(calendarOf(u"family"_s), "family");
}

TEST_F(CalendarActionProviderTest, ReusesTheCalendarItCreated)
{
    // The folder starts out empty, so the first event needs a new calendar. The second must land
    // in the same one.
    for (const char* day : {"2031-01-15", "2031-01-16"})
        EXPECT_THAT(run(ActionType::send, {{u"title"_s, u"Trip"_s}, {u"startDate"_s, QString::fromUtf8(day)}}),
                    EndsWith("\nCalendar: Calendar"));
}

TEST_F(CalendarActionProviderTest, AddsRemindersOnlyOnRequest)
{
    // Start, reminder text, triggers in the file, and a part of the answer. Plain numbers are
    // minutes. For all-day events they count back from 09:00, while triggers count from midnight:
    // 900 minutes are 15 hours, which leads to 18:00 on the day before, or -PT6H. On 30 March 2031
    // an hour is skipped at night, so 09:00 is just eight hours after midnight.
    const std::tuple<const char*, const char*, std::vector<std::string>, const char*> cases[] = {
        {"2031-01-15T10:00", "0", {"PT0S"}, "15 January 2031, 10:00"},
        {"2031-01-15T10:00", "60 minutes", {"-PT1H"}, "15 January 2031, 09:00"},
        {"2031-01-15T10:00", "1440, 60", {"-P1D", "-PT1H"}, "14 January 2031, 10:00"},
        {"2031-01-15T10:00", "15 minutes before, 1 Hour, 2 days", {"-PT15M", "-PT1H", "-P2D"}, "13 January 2031"},
        {"2031-01-15T10:00", "none", {}, "Calendar"},
        {"2031-01-15", "0", {"PT9H"}, "15 January 2031, 09:00"},
        {"2031-01-15", "900", {"-PT6H"}, "14 January 2031, 18:00"},
        {"2031-03-30", "0", {"PT8H"}, "30 March 2031, 09:00"}, // daylight saving time begins
        {"2025-01-15T10:00", "0", {"PT0S"}, "already passed: Wednesday, 15 January 2025, 10:00"},
        {"2031-01-15T10:00", "", {}, "Calendar"},
    };
    // Finds plain relative triggers in the file of the newest listed event. Lines such as
    // "TRIGGER;VALUE=DATE-TIME:" don't match the prefix, which is why the foreign alarms below are
    // checked separately.
    const auto triggers = [this] {
        std::vector<std::string> found;
        for (const QByteArray& line : readFile(lists.events->last().file).split('\n')) {
            if (line.startsWith("TRIGGER:"))
                found.push_back(line.sliced(8).trimmed().toStdString());
        }
        return found;
    };
    for (const auto& [start, reminder, expected, told] : cases) {
        SCOPED_TRACE(start + std::string(" ") + reminder);
        // Numbers start again at 1, so after the loop the last "Call" has number 1 and the parcel
        // gets number 2.
        lists = {};
        EXPECT_THAT(run(ActionType::send, {{u"title"_s, u"Call"_s},
                                           {u"startDate"_s, QString::fromUtf8(start)},
                                           {u"reminder"_s, QString::fromUtf8(reminder)}}),
                    HasSubstr(told));
        EXPECT_EQ(triggers(), expected);
    }

    run(ActionType::send,
        {{u"title"_s, u"Parcel"_s}, {u"startDate"_s, u"2031-01-15"_s}, {u"reminder"_s, u"0, 1440"_s}});
    // An alarm at a fixed moment doesn't depend on the start and has to stay as it is when the
    // event moves.
    const QByteArray dated = "BEGIN:VALARM\nTRIGGER;VALUE=DATE-TIME:20310101T100000Z\nEND:VALARM\nEND:VEVENT";
    const QString parcel = lists.events->last().file;
    writeFile(parcel, readFile(parcel).replace("END:VEVENT", dated));
    // The all-day event gets a time. Its reminder at 09:00 on the same day becomes one at the
    // start, and the one on 14 January at 09:00 is now 30 hours before 15:00, hence -P1DT6H.
    run(ActionType::modify, {{u"eventId"_s, u"2"_s}, {u"startDate"_s, u"2031-01-15T15:00"_s}});
    EXPECT_EQ(triggers(), (std::vector<std::string>{"PT0S", "-P1DT6H"})); // still at nine on the day before
    EXPECT_TRUE(readFile(parcel).contains(":20310101T100000Z"));
    // Makes "Call" the last event again, which triggers() looks at.
    lists.events->removeLast();

    // This alarm counts from the end and has a property and an action of its own. Neither moving
    // the event nor adding a reminder may alter it.
    const QByteArray alarm = "BEGIN:VALARM\nTRIGGER;RELATED=END:-PT15M\nX-OWN:a\nACTION:EMAIL\nEND:VALARM\nEND:VEVENT";
    const QString file = lists.events->last().file;
    writeFile(file, readFile(file).replace("END:VEVENT", alarm));
    run(ActionType::modify, {{u"eventId"_s, u"1"_s}, {u"startDate"_s, u"2031-01-16T10:00"_s}});
    EXPECT_EQ(triggers(), std::vector<std::string>());
    run(ActionType::modify, {{u"eventId"_s, u"1"_s}, {u"reminder"_s, u"15"_s}});
    EXPECT_EQ(triggers(), std::vector<std::string>{"-PT15M"});
    // Cuts off the END:VEVENT line, since the new reminder may stand between the alarm and the end
    // of the event.
    EXPECT_TRUE(readFile(file).contains(alarm.first(alarm.lastIndexOf('\n'))));
}

TEST_F(CalendarActionProviderTest, EndsAnEventAfterMidnight)
{
    // Hides the fixture's create(), because these cases need an end time and the returned text.
    const auto create = [this](const QString& end) {
        return run(ActionType::send,
                   {{u"title"_s, u"Party"_s}, {u"startDate"_s, u"2031-01-15T21:00"_s}, {u"endDate"_s, end}});
    };
    const auto end = [this] { return lists.events->last().end.toLocalTime().toString(u"d, HH:mm"_s); };
    // An end at 02:00 lies before the start at 21:00 on the same date, so it is taken as the
    // following night. Changing the end later follows the same rule, but an end at 10:00 is
    // refused.
    EXPECT_THAT(create(u"2031-01-15T02:00"_s), StartsWith("Created"));
    EXPECT_EQ(end(), u"16, 02:00"_s);
    EXPECT_THAT(run(ActionType::modify, {{u"eventId"_s, u"1"_s}, {u"endDate"_s, u"2031-01-15T01:00"_s}}),
                StartsWith("Changed"));
    EXPECT_EQ(end(), u"16, 01:00"_s);
    EXPECT_THAT(create(u"2031-01-15T10:00"_s), HasSubstr("The end is before the start")) << "it was to end at 22:00";
}

TEST_F(CalendarActionProviderTest, RestoresADeletedEvent)
{
    // With two calendars, the restored event can't just go to the only one there is: it has to
    // return to Home without being told.
    QDir(folder.path()).mkdir(u"Home"_s);
    QDir(folder.path()).mkdir(u"Work"_s);
    run(ActionType::send, {{u"title"_s, u"Dentist Dr. Weber"_s},
                           {u"startDate"_s, u"2031-01-15T16:00"_s},
                           {u"endDate"_s, u"2031-01-15T16:45"_s},
                           {u"location"_s, u"Main Street 5"_s},
                           {u"calendarName"_s, u"Home"_s}});
    create(u"Review"_s, inDays(4), u"Work"_s);
    // A copy, because the list entry changes with the steps below.
    const CalendarEvent before = lists.events->first();
    run(ActionType::remove, {{u"eventId"_s, u"1"_s}});
    // Sending the number of a deleted event brings that event back. The shorter title merely
    // refers to it: the comparison below expects the full "Dentist Dr. Weber".
    EXPECT_THAT(run(ActionType::send, {{u"eventId"_s, u"1"_s}, {u"title"_s, u"Dentist"_s}}),
                EndsWith("\nCalendar: Home"));
    CalendarEvent after = lists.events->first();
    // The id and the file may be new after restoring. Copying them lets the comparison cover the
    // remaining fields.
    after.id = before.id;
    after.file = before.file;
    EXPECT_EQ(after, before);
}

TEST_F(CalendarActionProviderTest, RestoresGuestsAndReminders)
{
    // Used twice: as part of the original file and as the lines that must be there after
    // restoring.
    const QByteArray more = "ORGANIZER:mailto:me@x.org\nATTENDEE;CN=Anna:mailto:anna@x.org\nBEGIN:VALARM\n"
                            "ACTION:DISPLAY\nTRIGGER:-PT15M\nEND:VALARM\n";
    writeFile(folder.filePath(u"Home/a.ics"_s),
              "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:a/b\nSUMMARY:Review\nSEQUENCE:3\nDTSTART;VALUE=DATE:" +
                  inDays(2).toString(u"yyyyMMdd"_s).toLatin1() + '\n' + more + "END:VEVENT\nEND:VCALENDAR\n");
    run(ActionType::read, {});
    run(ActionType::remove, {{u"eventId"_s, u"1"_s}});
    run(ActionType::send, {{u"eventId"_s, u"1"_s}});
    const QByteArray text = readFile(lists.events->first().file);
    // Lines are looked up one by one because their order may change. The UID stays, while SEQUENCE
    // rises from 3 to 4.
    for (const QByteArray& line : (more + "UID:a/b\nSUMMARY:Review\nSEQUENCE:4").split('\n'))
        EXPECT_THAT(text.toStdString(), HasSubstr(line.toStdString()));

    // The event exists again by now, so the same number with another date creates a second event.
    run(ActionType::send, {{u"eventId"_s, u"1"_s}, {u"startDate"_s, inDays(9).toString(u"yyyy-MM-dd"_s)}});
    // The copy doesn't have the guests, because nobody has invited them to it.
    EXPECT_THAT(readFile(lists.events->last().file).toStdString(), Not(HasSubstr("anna")));
}

TEST_F(CalendarActionProviderTest, RestoresAnOccurrenceAsAnEventOfItsOwn)
{
    const QString file = folder.filePath(u"Home/a.ics"_s);
    const QByteArray start = inDays(1).toString(u"yyyyMMdd'T'HHmmss"_s).toLatin1();
    writeFile(file, "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:a\nSUMMARY:Stand-up\nDTSTART;TZID=Europe/Berlin:" + start +
                        "\nDURATION:PT15M\nRRULE:FREQ=DAILY\nEND:VEVENT\nEND:VCALENDAR\n");
    const std::string before = run(ActionType::read, {});
    // Number 2 is the second day of the daily series, so one occurrence is deleted and not the
    // series.
    const ActionParameters second{{u"eventId"_s, u"2"_s}};
    run(ActionType::remove, second);
    run(ActionType::send, second);
    // Comparing the whole list shows that the occurrence is back in its place and that its
    // neighbours are unchanged.
    EXPECT_EQ(run(ActionType::read, {}), before);
}

TEST_F(CalendarActionProviderTest, ClearsDetailsOnlyOnRequest)
{
    QDir(folder.path()).mkdir(u"Home"_s);
    QDir(folder.path()).mkdir(u"Work"_s);
    run(ActionType::send, {{u"title"_s, u"Call"_s},
                           {u"startDate"_s, u"2031-01-15T10:00"_s},
                           {u"location"_s, u"Room 2"_s},
                           {u"notes"_s, u"PIN 1234"_s},
                           {u"calendarName"_s, u"Home"_s}});
    // Takes the parameters by value, so that it can add the event number to its own copy.
    const auto change = [this](ActionParameters parameters) {
        parameters.insert(u"eventId"_s, u"1"_s);
        return run(ActionType::modify, parameters);
    };
    // An empty location counts as not given. Room 2 must still be there afterwards.
    EXPECT_THAT(change({{u"notes"_s, u"Ask for PIN 1234"_s}, {u"location"_s, {}}}), StartsWith("Changed: Call"));
    // Repeats the earlier notes and adds a line. The result must contain each line once, not the
    // old text plus the new one.
    EXPECT_THAT(change({{u"notes"_s, u"PIN 1234\nAsk for PIN 1234\nAsk Bob"_s}}), StartsWith("Changed: Call"));
    EXPECT_EQ(lists.events->first().notes, u"PIN 1234\nAsk for PIN 1234\nAsk Bob"_s);
    EXPECT_EQ(lists.events->first().location, u"Room 2"_s);

    // The next four requests are refused for different reasons. Comparing the stored event with
    // this copy shows that none of them changed anything, not even the valid new title sent along
    // with another calendar.
    const CalendarEvent before = lists.events->first();
    EXPECT_THAT(change({{u"title"_s, u"Call"_s}, {u"notes"_s, {}}}), HasSubstr("Nothing was changed. Quorin can"));
    EXPECT_THAT(change({{u"startDate"_s, u"2031-01-15T10:00"_s}, {u"attendees"_s, u"Bob"_s}}), HasSubstr("or guests"));
    EXPECT_THAT(change({{u"startDate"_s, u"2031-01-15T10:00"_s}}),
                HasSubstr("already has these details. What do you want to change?\nCall, "));
    EXPECT_THAT(change({{u"calendarName"_s, u"Work"_s}, {u"newTitle"_s, u"Talk"_s}}), HasSubstr("not its calendar"));
    EXPECT_EQ(await(Calendar::inFolder(folder.path())->current(before)), before);
    // Naming the calendar that the event is already in, here in lower case, isn't a move, so the
    // new title is accepted.
    EXPECT_THAT(change({{u"calendarName"_s, u"home"_s}, {u"newTitle"_s, u"Talk"_s}}), StartsWith("Changed: Talk"));

    // Guests can't be cleared, and the refusal covers the whole request: the next answer still
    // says "Talk", not "Walk".
    EXPECT_THAT(change({{u"clear"_s, u"guests"_s}, {u"newTitle"_s, u"Walk"_s}}), HasSubstr("Nothing was changed."));
    EXPECT_THAT(change({{u"clear"_s, u"location"_s}}), StartsWith("Changed: Talk"));
    EXPECT_EQ(lists.events->first().location, QString());
    EXPECT_EQ(lists.events->first().notes, before.notes);
    // Clearing a detail and giving it a value in the same request replaces it, so nothing of the
    // old notes remains.
    EXPECT_THAT(change({{u"clear"_s, u"location, notes"_s}, {u"notes"_s, u"PIN 99"_s}}), StartsWith("Changed: Talk"));
    EXPECT_EQ(lists.events->first().notes, u"PIN 99"_s);
}

TEST_F(CalendarActionProviderTest, FindsEventsByListNumber)
{
    create(u"First"_s, inDays(2));
    create(u"Second"_s, inDays(3));
    run(ActionType::read, {});
    EXPECT_THAT(run(ActionType::modify, {{u"eventId"_s, u"2"_s}, {u"newTitle"_s, u"Renamed"_s}}),
                StartsWith("Changed: Renamed, "));
    // The number says First but the title says Renamed. The provider must refuse such a
    // contradiction instead of picking one of them.
    EXPECT_THAT(run(ActionType::modify, {{u"eventId"_s, u"1"_s}, {u"title"_s, u"renamed"_s}}),
                HasSubstr("this event: First, "));

    create(u"Earlier"_s, inDays(1)); // gets the next number
    // Case and a leading article don't count as a different title.
    EXPECT_THAT(run(ActionType::remove, {{u"eventId"_s, u"3"_s}, {u"title"_s, u"the earlier"_s}}),
                StartsWith("Deleted: Earlier, "));
    EXPECT_THAT(run(ActionType::remove, {{u"eventId"_s, u"1"_s}, {u"title"_s, u"Renamed"_s}}),
                HasSubstr("Nothing was changed because Quorin isn't sure that you mean this event: First, "));
    // The number alone is enough here. Afterwards it is still known but its event is gone, which
    // gives another message than the number 9, which was never listed.
    run(ActionType::remove, {{u"eventId"_s, u"1"_s}});
    EXPECT_THAT(run(ActionType::remove, {{u"eventId"_s, u"1"_s}}), HasSubstr("no longer in your calendar"));
    EXPECT_EQ(run(ActionType::remove, {{u"eventId"_s, u"9"_s}}), "failed: Event not found: 9");
    // Reading again starts a new count, so the remaining event moves from number 2 to number 1.
    EXPECT_THAT(run(ActionType::read, {}), AllOf(HasSubstr("**1.** Renamed"), Not(HasSubstr("**2.**"))));
}

TEST_F(CalendarActionProviderTest, ConfirmsDeletionsWhenTitlesDiffer)
{
    create(u"Dentist Dr. Weber"_s, inDays(2));
    // A part of the real title raises no doubt. A word that the title lacks does, even next to a
    // matching one. resolve() deletes nothing, so the same event serves all three titles.
    for (const auto& [title, asksFirst] :
         {std::pair{u"dentist"_s, false}, {u"Dentist appointment"_s, true}, {u"Zahnarzt"_s, true}}) {
        const ActionRequest request{.actionType = ActionType::remove,
                                    .parameters = {{u"eventId"_s, u"1"_s}, {u"title"_s, title}},
                                    .lists = lists};
        EXPECT_EQ(!await(provider.resolve(request, {})).doubts.isEmpty(), asksFirst);
    }
}

TEST_F(CalendarActionProviderTest, HidesEventTitlesFromTheModel)
{
    run(ActionType::send, {{u"title"_s, u"Dentist"_s}, {u"startDate"_s, u"2031-01-15T10:00"_s}});
    run(ActionType::send, {{u"title"_s, u"Trip"_s}, {u"startDate"_s, u"2031-01-16"_s}});
    const ActionRequest read{.actionType = ActionType::read, .parameters = {{u"startDate"_s, u"2031-01-15"_s}}};
    // The model gets numbers, weekdays and dates, which is enough to refer to an event without its
    // title.
    EXPECT_THAT(await(provider.execute(read, {}, {})).forModel().toStdString(),
                AllOf(HasSubstr("1: Wed 2031-01-15T10:00, 2: Thu 2031-01-16."), Not(HasSubstr("Dentist"))));
    const std::string unchanged =
        run(ActionType::modify, {{u"eventId"_s, u"1"_s}, {u"startDate"_s, u"2031-01-15T10:00"_s}});
    EXPECT_THAT(unchanged, HasSubstr("Dentist"));
    // The user's text names the event. Wrapped as a failed result, the same text must lose the
    // title on its way to the model.
    EXPECT_THAT(ActionResult::failed(QString::fromStdString(unchanged)).forModel().toStdString(),
                Not(HasSubstr("Dentist")));
}

TEST_F(CalendarActionProviderTest, ListsThatDaysEventsIfTheTargetIsUnclear)
{
    create(u"Choir"_s, inDays(40));
    create(u"Choir"_s, inDays(40).addSecs(3600));
    create(u"Dentist"_s, inDays(40));
    const QString day = inDays(40).toString(u"yyyy-MM-dd"_s);
    // The flag says whether the offered list covers the whole day. The request carries no lists,
    // so the bare number means nothing and all events of that day are offered. The title fits two
    // events, and the list is limited to those.
    const std::pair<ActionParameters, bool> guesses[] = {{{{u"eventId"_s, u"1"_s}}, true},
                                                         {{{u"title"_s, u"Choir"_s}}, false}};
    for (const auto& [guess, listsAll] : guesses) {
        ActionRequest request{.actionType = ActionType::remove, .parameters = guess};
        request.parameters.insert(u"startDate"_s, day);
        try {
            await(provider.resolve(request, {}));
            FAIL() << "accepted a guess";
        } catch (const OpenQuestion& question) {
            // The question contains the parameters of a read request. Running it shows the list
            // that the user would get.
            const QString list = QString::fromStdString(run(ActionType::read, question.list()->parameters));
            EXPECT_TRUE(list.contains(u"Choir"));
            EXPECT_EQ(list.contains(u"Dentist"), listsAll);
        }
    }
}

TEST_F(CalendarActionProviderTest, FindsTheOnlyMatchingEvent)
{
    create(u"Choir"_s, inDays(1));
    create(u"Choir"_s, inDays(8));
    create(u"Dentist Dr. Weber"_s, inDays(2));
    create(u"Flight to New York"_s, inDays(60));
    create(u"Joanna's birthday"_s, inDays(3));
    create(u"Call with Ann Lee"_s, inDays(4));
    create(u"Zahnarzttermin"_s, inDays(5));
    create(u"Yoga"_s, inDays(5));
    create(u"1:1"_s, inDays(5));
    create(u"Book club"_s, inDays(30));
    create(u"Book club"_s, inDays(60));
    // Action, title, days until the requested date, and start of the expected event. For a
    // deletion the date selects one of the two choirs. "Ann" must not match Joanna, "Zahnarzt"
    // matches the beginning of a longer word, and "yoga class" has a word too many. Of the two
    // book clubs, the one in 30 days is expected.
    const std::tuple<ActionType, QString, int, QDateTime> cases[] = {
        {ActionType::modify, u"dentist"_s, 9, inDays(2)}, // the date is the new one
        {ActionType::remove, u"Choir"_s, 8, inDays(8)},      {ActionType::modify, u"flight"_s, 1, inDays(60)},
        {ActionType::modify, u"Ann"_s, 9, inDays(4)},        {ActionType::modify, u"Zahnarzt"_s, 9, inDays(5)},
        {ActionType::modify, u"yoga class"_s, 9, inDays(5)}, {ActionType::modify, u"1:1"_s, 9, inDays(5)},
        {ActionType::modify, u"book club"_s, 9, inDays(30)},
    };
    for (const auto& [action, title, day, start] : cases) {
        // An empty, an unlisted and a non-numeric event number must all be ignored in favour of
        // the title.
        for (const QString& inventedNumber : {u""_s, u"99"_s, u"unknown"_s}) {
            const ActionRequest request{.actionType = action,
                                        .parameters = {{u"title"_s, title},
                                                       {u"startDate"_s, inDays(day).toString(Qt::ISODate)},
                                                       {u"eventId"_s, inventedNumber}},
                                        .lists = lists};
            const ActionTarget target = await(provider.resolve(request, {}));
            EXPECT_EQ(std::any_cast<CalendarEvent>(target.item).start, start) << qPrintable(title);
            EXPECT_FALSE(target.doubts.isEmpty()) << "should ask, because nobody has chosen this event";
        }
    }
}

TEST_F(CalendarActionProviderTest, AcceptsCommonDateFormats)
{
    // The last column is start and end as listed, joined by a bar. A timed event without an end
    // lasts an hour, and an all-day one shows no end. 02:30 on 30 March 2031 doesn't exist in
    // Berlin and becomes 03:30.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"2031-01-15T10:00", "", "15 January 2031, 10:00|15 January 2031, 11:00"},
        {"2031-01-15 10:00", "2031-01-15T10:30", "15 January 2031, 10:00|15 January 2031, 10:30"},
        {"2031-01-15", "", "15 January 2031|"},
        // Daylight saving time begins on March 30.
        {"2031-03-29", "2031-03-31", "29 March 2031|31 March 2031"},
        {"2031-03-30T02:30", "", "30 March 2031, 03:30|30 March 2031, 04:30"},
    };
    for (const auto& [start, end, expected] : cases) {
        SCOPED_TRACE(start);
        lists = {};
        run(ActionType::send,
            {{u"title"_s, u"A"_s}, {u"startDate"_s, QString::fromUtf8(start)}, {u"endDate"_s, QString::fromUtf8(end)}});
        const auto linesOfRead = [&] {
            // The first ten characters are the date. Using it as both ends of the range also
            // checks that the end date includes that whole day.
            const QString day = QString::fromUtf8(start).first(10);
            const QString list =
                QString::fromStdString(run(ActionType::read, {{u"startDate"_s, day}, {u"endDate"_s, day}}));
            const auto dateIn = [&](const QString& name) {
                // Takes the rest of the labelled line and drops the weekday before the first
                // comma. A missing label gives an empty text.
                return list.section(name + u": "_s, 1, 1).section(u'\n', 0, 0).section(u", "_s, 1);
            };
            return (dateIn(u"Start"_s) + u'|' + dateIn(u"End"_s)).toStdString();
        };
        EXPECT_EQ(linesOfRead(), expected);
        // Several cases share a date, so an event left behind would show up in the next list.
        run(ActionType::remove, {{u"eventId"_s, u"1"_s}});
    }
}

TEST_F(CalendarActionProviderTest, PreservesTheDurationOfMovedEvents)
{
    const auto moved = [this](const QString& start, const QString& end, const QString& to) {
        lists = {};
        run(ActionType::send, {{u"title"_s, u"A"_s}, {u"startDate"_s, start}, {u"endDate"_s, end}});
        run(ActionType::modify, {{u"eventId"_s, u"1"_s}, {u"startDate"_s, to}});
        // Asks the calendar for its current version of the event instead of relying on the list
        // entry.
        const CalendarEvent event = *await(Calendar::inFolder(folder.path())->current(lists.events->first()));
        return event.start.toLocalTime().toString(u"MM-dd HH:mm"_s) +
               event.end.toLocalTime().toString(u" MM-dd HH:mm"_s);
    };
    EXPECT_EQ(moved(u"2031-01-15T10:00"_s, u"2031-01-15T12:30"_s, u"2031-01-16T09:00"_s), u"01-16 09:00 01-16 11:30"_s);
    // A date without a time moves the day and keeps 10:00.
    EXPECT_EQ(moved(u"2031-01-15T10:00"_s, u"2031-01-15T12:30"_s, u"2031-01-16"_s), u"01-16 10:00 01-16 12:30"_s);
    // The two days stay two days, counted by the calendar: the night of the clock change is an
    // hour short, but the end is still midnight.
    EXPECT_EQ(moved(u"2031-03-10"_s, u"2031-03-11"_s, u"2031-03-29"_s), u"03-29 00:00 03-31 00:00"_s);
    // An all-day event that gets a time lasts one hour, not a whole day.
    EXPECT_EQ(moved(u"2031-01-15"_s, {}, u"2031-01-15T09:00"_s), u"01-15 09:00 01-15 10:00"_s);
}

TEST_F(CalendarActionProviderTest, ExplainsInvalidRequests)
{
    const QString noon = u"2025-01-15T12:00:00"_s;
    const std::tuple<ActionType, ActionParameters, const char*> cases[] = {
        {ActionType::send, {{u"startDate"_s, noon}}, "Missing event title"},
        {ActionType::send, {{u"title"_s, u"A"_s}}, "Missing or invalid start date"},
        {ActionType::send,
         {{u"title"_s, u"A"_s}, {u"startDate"_s, noon}, {u"reminder"_s, u"one hour"_s}},
         "Quorin can't read this reminder: one hour"},
        {ActionType::send,
         {{u"title"_s, u"A"_s}, {u"startDate"_s, u"soon"_s}},
         "Which date and time do you mean? Quorin can't read this: soon"},
        {ActionType::read, {{u"endDate"_s, u"2025-01-32"_s}}, "2025-01-32"},
        {ActionType::send,
         {{u"title"_s, u"A"_s}, {u"startDate"_s, noon}, {u"endDate"_s, u"2025-01-15T11:00:00"_s}},
         "The end is before the start."},
        {ActionType::read, {{u"calendarName"_s, u"Moon"_s}}, "There is no calendar named Moon."},
        {ActionType::modify, {{u"eventId"_s, u"x"_s}}, "Which one?"},
        {ActionType::reply, {}, "Unsupported action: Reply"},
    };
    for (const auto& [action, parameters, text] : cases)
        EXPECT_THAT(run(action, parameters), HasSubstr(text));
    // Refused requests must not leave anything behind, not even a new calendar.
    EXPECT_TRUE(QDir(folder.path()).isEmpty());
}

TEST_F(CalendarActionProviderTest, SkipsUpcomingEventsWithoutDetails)
{
    const QDateTime now = QDateTime::currentDateTime();
    // Began ten minutes ago and, without an end, lasts an hour, so it is still running. Its notes
    // are the details that the other events lack.
    run(ActionType::send, {{u"title"_s, u"Running"_s},
                           {u"startDate"_s, now.addSecs(-600).toString(Qt::ISODate)},
                           {u"notes"_s, u"Agenda"_s}});
    create(u"Take the tea out"_s, now);
    // Starts after the ten minutes asked for below, and has no details either.
    create(u"Later"_s, now.addSecs(3600));
    writeFile(folder.filePath(u"Days.ics"_s), "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:a\nDTSTART;VALUE=DATE:20200101\n"
                                              "RRULE:FREQ=DAILY\nEND:VEVENT\nEND:VCALENDAR\n");
    EXPECT_THAT(await(provider.readUpcomingEvents(10min)),
                testing::ElementsAre(testing::Field(&CalendarEvent::title, u"Running"_s)));
}
