#include "actions/calendar/CalendarActionProvider.h"

#include "base/Files.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::HasSubstr;
using testing::Not;

namespace {
struct CalendarActionProviderTest : testing::Test
{
    static void SetUpTestSuite()
    {
        qputenv("TZ", "Europe/Berlin");
        tzset();
    }

    QTemporaryDir folder;
    CalendarActionProvider provider{Calendar::inFolder(folder.path())};

    std::string run(ActionType action, const ActionParameters& parameters)
    {
        const ActionRequest request{
            .provider = ActionProviderType::calendar, .actionType = action, .parameters = parameters};
        try {
            return await(provider.execute(request, await(provider.settle(request, {})), {}))
                .displayMessage()
                .toStdString();
        } catch (const Error& error) {
            return error.what();
        }
    }

    void create(const QString& title, const QDateTime& start, const QString& calendar = {})
    {
        ASSERT_EQ(
            run(ActionType::send,
                {{u"title"_s, title}, {u"startDate"_s, start.toString(Qt::ISODate)}, {u"calendarName"_s, calendar}}),
            "Action executed successfully.");
    }

    static QDateTime inDays(int days) { return {QDate::currentDate().addDays(days), QTime(12, 0)}; }
};
} // namespace

TEST_F(CalendarActionProviderTest, ListsEventsWithAllThatTheyHave)
{
    writeFile(folder.filePath(u"Work.ics"_s),
              "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:a\nDTSTART:20250115T140000Z\nDURATION:PT30M\nLOCATION:Room 1\n"
              "DESCRIPTION:" +
                  QByteArray(201, 'n') +
                  "\nATTENDEE;CN=Anna:MAILTO:anna@x.org\nATTENDEE:tel:1\n"
                  "END:VEVENT\nEND:VCALENDAR\n");
    EXPECT_EQ(run(ActionType::read, {{u"startDate"_s, u"2025-01-09T00:00:00.5Z"_s}}),
              "**Upcoming Events:**\n\n**1.** Untitled\n   Start: Wednesday, 15 January 2025, 15:00:00\n"
              "   End: Wednesday, 15 January 2025, 15:30:00\n   Location: Room 1\n   Notes: " +
                  std::string(200, 'n') + "...\n   Attendees: Anna <anna@x.org>, unknown <unknown>\n");
    writeFile(folder.filePath(u"Days.ics"_s),
              "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:b\nSUMMARY:Holiday\nDTSTART;VALUE=DATE:20241229\nEND:VEVENT\n"
              "BEGIN:VEVENT\nUID:c\nSUMMARY:Trip\nDTSTART;VALUE=DATE:20241230\nDTEND;VALUE=DATE:20250101\nEND:VEVENT\n"
              "END:VCALENDAR\n");
    EXPECT_EQ(run(ActionType::read, {{u"startDate"_s, u"2024-12-28T00:00:00"_s}}),
              "**Upcoming Events:**\n\n**1.** Holiday\n   Start: Sunday, 29 December 2024\n\n"
              "**2.** Trip\n   Start: Monday, 30 December 2024\n   End: Tuesday, 31 December 2024\n");
    EXPECT_EQ(run(ActionType::read, {}), "No events found in the specified date range.");

    writeFile(folder.filePath(u"Cut.ics"_s), "BEGIN:VCALENDAR\nBEGIN:VEV");
    EXPECT_THAT(run(ActionType::read, {}), HasSubstr("can't be read (1): Cut.ics"));
}

TEST_F(CalendarActionProviderTest, DaysAndCalendarLimitARead)
{
    QDir(folder.path()).mkdir(u"Home"_s);
    QDir(folder.path()).mkdir(u"Work"_s);
    create(u"Dentist"_s, inDays(2), u"work"_s); // no such name: the default calendar
    create(u"Review"_s, inDays(4), u"Work"_s);
    EXPECT_THAT(run(ActionType::read, {{u"days"_s, u"3"_s}}), AllOf(HasSubstr("Dentist"), Not(HasSubstr("Review"))));
    EXPECT_THAT(run(ActionType::read, {{u"calendarName"_s, u"Work"_s}, {u"days"_s, u"9223372036854775807"_s}}),
                AllOf(HasSubstr("Review"), Not(HasSubstr("Dentist"))));
}

TEST_F(CalendarActionProviderTest, ANumberMeansTheEntryOfTheLastList)
{
    create(u"First"_s, inDays(2));
    create(u"Second"_s, inDays(3));
    run(ActionType::modify, {{u"eventId"_s, u"2"_s}, {u"title"_s, u"Renamed"_s}, {u"startDate"_s, u"soon"_s}});
    EXPECT_THAT(run(ActionType::read, {}), HasSubstr("**2.** Renamed"));

    create(u"Earlier"_s, inDays(1));
    run(ActionType::remove, {{u"eventId"_s, u"1"_s}});
    EXPECT_EQ(run(ActionType::remove, {{u"eventId"_s, u"1"_s}}), "Event not found: 1");
    EXPECT_THAT(run(ActionType::read, {}), AllOf(HasSubstr("**1.** Earlier"), HasSubstr("**2.** Renamed")));
}

TEST_F(CalendarActionProviderTest, SaysWhatARequestLacks)
{
    const QString noon = u"2025-01-15T12:00:00"_s;
    const std::tuple<ActionType, ActionParameters, const char*> cases[] = {
        {ActionType::send, {{u"startDate"_s, noon}}, "Missing event title"},
        {ActionType::send, {{u"title"_s, u"A"_s}, {u"startDate"_s, u"2025-01-15"_s}}, "Missing or invalid start date"},
        {ActionType::send,
         {{u"title"_s, u"A"_s}, {u"startDate"_s, noon}, {u"endDate"_s, u"2025-01-15T11:00:00"_s}},
         "The end lies before the start."},
        {ActionType::read, {{u"calendarName"_s, u"Moon"_s}}, "There is no calendar named Moon."},
        {ActionType::remove, {}, "Missing eventId for delete"},
        {ActionType::modify, {{u"eventId"_s, u"x"_s}}, "Event not found: x"},
        {ActionType::reply, {}, "Unsupported action: Reply"},
    };
    for (const auto& [action, parameters, words] : cases)
        EXPECT_THAT(run(action, parameters), HasSubstr(words));
    EXPECT_TRUE(QDir(folder.path()).isEmpty());
}

TEST_F(CalendarActionProviderTest, UpcomingEventsHaveATimeOfDay)
{
    const QDateTime now = QDateTime::currentDateTime();
    create(u"Running"_s, now.addSecs(-600));
    create(u"Later"_s, now.addSecs(3600));
    writeFile(folder.filePath(u"Days.ics"_s), "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:a\nDTSTART;VALUE=DATE:20200101\n"
                                              "RRULE:FREQ=DAILY\nEND:VEVENT\nEND:VCALENDAR\n");
    EXPECT_THAT(await(provider.readUpcomingEvents(10min)),
                testing::ElementsAre(testing::Field(&CalendarEvent::title, u"Running"_s)));
}
