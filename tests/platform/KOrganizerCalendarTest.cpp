/*
 * Checks that events survive while another program keeps writing the same calendar file, and that
 * calendars kept elsewhere are reported as a problem. In the first test a coroutine plays
 * KOrganizer and competes with the calendar for the file until it's told to stop.
 */
#include "base/Files.h"
#include "platform/Calendar.h"
#include "support/Await.h"
#include "support/SessionBus.h"

#include <gmock/gmock.h>
#include <QDBusConnection>
#include <QDir>

using namespace Qt::StringLiterals;

namespace {
const QByteArray emptyCalendar =
    "BEGIN:VCALENDAR\r\nVERSION:2.0\r\nPRODID:-//K Desktop Environment//EN\r\nEND:VCALENDAR\r\n";

/// Acts like KDE's program: reads the file after each change, and writes what it has read a while later.
Task<> keep(QString path, std::stop_token stop)
{
    QByteArray lastText = readFile(path);
    while (co_await sleepFor(10ms, stop)) {
        if (readFile(path) == lastText)
            continue;
        // The text remembered includes the added line break, so the coroutine doesn't take its own
        // write for another change.
        lastText = readFile(path) + "\r\n";
        // An event added during this pause is lost when the older text is written back. The pause
        // ignores the stop request, so a write that is due still happens.
        co_await sleepFor(100ms);
        writeFile(path, lastText);
    }
}
} // namespace

TEST(KOrganizerCalendarTest, SavesEventsAddedInQuickSuccession)
{
    const SessionBus session;
    ASSERT_TRUE(
        QDBusConnection::sessionBus().registerService(u"org.freedesktop.Akonadi.Resource.akonadi_ical_resource_0"_s));
    const QString file = QDir::homePath() + u"/.local/share/apps/korganizer/std.ics"_s;
    writeFile(file, emptyCalendar);
    std::stop_source stop;
    Task<> keeper = keep(file, stop.get_token());

    const auto calendar = Calendar::inFolder(u"~/.calendars"_s);
    const QDateTime start(QDate(2031, 1, 15), QTime(9, 0));
    for (const QString& title : {u"A"_s, u"B"_s, u"C"_s}) {
        await(calendar->add({.title = title, .start = start, .end = start.addSecs(60)}, {}));
        // After 30 ms the keeper, which looks every 10 ms, has normally read the new event, but
        // its write 100 ms later is still to come. The next event thus falls into the gap.
        await(sleepFor(30ms));
    }
    EXPECT_EQ(await(calendar->events(start, start.addDays(1), {})).events.size(), 3);
    stop.request_stop();
    // The coroutine must have ended before the test does, or it could write to the file during a
    // later test.
    await(std::move(keeper));
}

TEST(KOrganizerCalendarTest, ReportsCalendarsItCannotRead)
{
    writeFile(QDir::homePath() + u"/.local/share/apps/korganizer/std.ics"_s, emptyCalendar);
    const QString programs = QDir::homePath() + u"/.config/akonadi/agentsrc"_s;
    const QByteArray localAgents = "[Instances]\nakonadi_ical_resource_0\\AgentType=akonadi_ical_resource\n"
                                   "akonadi_birthdays_resource\\AgentType=akonadi_birthdays_resource\n";
    // A local calendar file and birthdays are no problem. Only the Google agent added below makes
    // one.
    writeFile(programs, localAgents);
    EXPECT_EQ(Calendar::accessProblem(), std::nullopt);
    writeFile(programs, localAgents + "akonadi_google_resource_0\\AgentType=akonadi_google_resource\n");
    EXPECT_THAT(Calendar::accessProblem().value_or(QString()).toStdString(),
                testing::HasSubstr("calendars: KOrganizer."));
}
