/*
 * Runs Calendar with Evolution's real calendar services on a private session bus, for a user whose
 * home folder holds a calendar file and two more sources. The suite sets these up once and all
 * tests share them, so what one test changes in Evolution stays for the next: the first one has to
 * leave the event on January 1 for the reminders, and the last one adds a second calendar named
 * Personal that it doesn't remove. Each test gets a new Calendar, though, and lists the events
 * from January 1 to 8, 2031.
 */
#include "base/Files.h"
#include "platform/Calendar.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/SessionBus.h"

#include <gmock/gmock.h>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusMetaType>
#include <QDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;

namespace {
// 09:00 in New York is 15:00 in Berlin in January, and 09:00 in Office, five hours ahead of UTC,
// is 05:00. The UID is longer than the 75 bytes recommended for a line.
const QByteArray series =
    "BEGIN:VCALENDAR\r\nVERSION:2.0\r\nBEGIN:VTIMEZONE\r\nTZID:Office\r\nBEGIN:STANDARD\r\nDTSTART:19700101T000000\r\n"
    "TZOFFSETFROM:+0500\r\nTZOFFSETTO:+0500\r\nEND:STANDARD\r\nEND:VTIMEZONE\r\nBEGIN:VEVENT\r\nUID:" +
    QByteArray(100, 'a') +
    "\r\nSUMMARY:Daily\r\nDTSTART;TZID=/freeassociation.sourceforge.net/America/New_York:20310101T090000\r\n"
    "RRULE:FREQ=DAILY;COUNT=4\r\nX-OWN:kept\r\nBEGIN:VALARM\r\nX-EVOLUTION-ALARM-UID:b\r\nACTION:DISPLAY\r\n"
    "TRIGGER:-PT15M\r\nDESCRIPTION:Daily\r\nEND:VALARM\r\nEND:VEVENT\r\nBEGIN:VEVENT\r\nUID:c\r\nSUMMARY:Abroad\r\n"
    "DTSTART;TZID=Office:20310104T090000\r\nEND:VEVENT\r\nEND:VCALENDAR\r\n";

/// A user of GNOME Calendar in Berlin.
struct EvolutionCalendarsTest : testing::Test
{
    static inline const QString file = u"/.local/share/evolution/calendar/system/calendar.ics"_s;
    static inline HttpServer* silentServer = nullptr;

    // The variables and files are in place before the bus starts, so the services it launches
    // inherit the former and find the latter.
    static void SetUpTestSuite()
    {
        qputenv("TZ", "Europe/Berlin");
        tzset();
        // Keeps settings in memory, so that the user's real ones are neither read nor changed.
        qputenv("GSETTINGS_BACKEND", "memory");
        writeFile(QDir::homePath() + file, series);
        silentServer = new HttpServer;
        // No answer is given for this path, and the first test expects the calendar to be reported
        // as unreadable.
        silentServer->on("/a.ics");
        source(u"web"_s, u"On the Web"_s,
               "BackendName=webcal\n[Security]\nMethod=none\n[WebDAV Backend]\nResourcePath=/a.ics\n"
               "[Authentication]\nHost=127.0.0.1\nPort=" +
                   QByteArray::number(QUrl(silentServer->url()).port()) + '\n');
        source(u"hidden"_s, u"Hidden"_s, "BackendName=local\nSelected=false\n");
        // Static, because the bus has to outlast this function and serve all the tests.
        static const SessionBus session;
        for (const char* service : {"Sources5", "Calendar8"})
            session.bus().offer(u"org.gnome.evolution.dataserver."_s + QLatin1String(service));
    }

    // The rest continues the [Calendar] section, so it has to begin with that section's keys
    // before it opens others.
    static void source(const QString& id, const QString& name, const QByteArray& rest)
    {
        writeFile(QDir::homePath() + u"/.config/evolution/sources/%1.source"_s.arg(id),
                  "[Data Source]\nDisplayName=" + name.toUtf8() + "\nEnabled=true\n[Calendar]\n" + rest);
    }

    CalendarListing listing()
    {
        return await(calendar->events(QDate(2031, 1, 1).startOfDay(), QDate(2031, 1, 9).startOfDay(), {}));
    }

    /// The events as "1 09:00 Daily".
    std::vector<std::string> eventLines()
    {
        std::vector<std::string> lines;
        for (const CalendarEvent& event : listing().events)
            lines.push_back(event.start.toLocalTime().toString(u"d HH:mm "_s).toStdString() +
                            event.title.toStdString());
        return lines;
    }

    std::unique_ptr<Calendar> calendar = Calendar::inFolder(u"~/.calendars"_s);
};
} // namespace

TEST_F(EvolutionCalendarsTest, ChangesEventsInEvolution)
{
    // A calendar that can't be read is named by its title, and must not keep the others from being
    // listed.
    EXPECT_EQ(listing().unreadableFiles, QStringList{u"On the Web"_s});
    // Neither the web calendar nor the one with Selected=false is offered for new events.
    EXPECT_EQ(await(calendar->calendarsForEvents()), QStringList{u"Personal"_s});
    EXPECT_THAT(eventLines(),
                ElementsAre("1 15:00 Daily", "2 15:00 Daily", "3 15:00 Daily", "4 05:00 Abroad", "4 15:00 Daily"));

    // All indexes below refer to this list, which isn't updated by the changes.
    const QList<CalendarEvent> events = listing().events;
    await(calendar->change(
        events[1], {.title = u"Later"_s, .start = events[1].start.addSecs(3600), .end = events[1].end.addSecs(3600)}));
    await(calendar->remove(events[2]));
    // Abroad doesn't repeat, so the whole event goes, while the line above removes only January 3
    // from the series.
    await(calendar->remove(events[3]));
    const QDateTime noon(QDate(2031, 1, 5), QTime(12, 0));
    // The returned event has to be good enough to look up its calendar and to remove it later,
    // without another listing.
    const CalendarEvent lunch =
        await(calendar->add({.title = u"Lunch"_s, .start = noon, .end = noon.addSecs(3600)}, {}));
    EXPECT_THAT(eventLines(), ElementsAre("1 15:00 Daily", "2 16:00 Later", "4 15:00 Daily", "5 12:00 Lunch"));
    EXPECT_EQ(await(calendar->calendarOf(lunch)), u"Personal"_s);

    // Now the changed occurrence at 16:00 on January 2, which must not come back at 15:00.
    await(calendar->remove(listing().events[1]));
    // Adds the occurrence removed above again, from the copy in the old list.
    await(calendar->add(events[2], u"Personal"_s));
    await(calendar->remove(lunch));
    EXPECT_THAT(eventLines(), ElementsAre("1 15:00 Daily", "3 15:00 Daily", "4 15:00 Daily"));
    // Evolution saves its file some time after it has accepted a change.
    EXPECT_TRUE(waitUntil([] { return !readFile(QDir::homePath() + file).contains("Lunch"); }));
    // A property that Calendar doesn't know has to survive the changes to its event.
    EXPECT_TRUE(readFile(QDir::homePath() + file).contains("X-OWN:kept"));
}

TEST_F(EvolutionCalendarsTest, ShowsRemindersOnlyIfEvolutionDoesNot)
{
    const QDateTime begin(QDate(2031, 1, 1), QTime(0, 0));
    const auto unshownReminders = [&] { return await(calendar->unshownReminders(begin, begin.addDays(1), begin)); };
    // Stops the test if the list is empty, since first() needs an element.
    ASSERT_EQ(unshownReminders().size(), 1);
    // 15 minutes before the event at 15:00.
    EXPECT_EQ(unshownReminders().first().reminders, QList{QDateTime(begin.date(), QTime(14, 45))});
    // The name of Evolution's own reminder program. While it's on the bus, showing the reminders
    // here too would show them twice.
    QDBusConnection::sessionBus().registerService(u"org.gnome.Evolution-alarm-notify"_s);
    EXPECT_TRUE(unshownReminders().isEmpty());
}

TEST_F(EvolutionCalendarsTest, PrefersTheUsersCalendarFolder)
{
    const QString folder = QDir::homePath() + u"/.calendars/"_s;
    // A lone folder named "Calendar" is what add() creates by itself when there is no calendar, so
    // it doesn't yet mean that the user keeps calendars here. Its events are listed beside
    // Evolution's, and its name leads to Personal.
    writeFile(folder + u"Calendar/a.ics"_s,
              "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:d\nSUMMARY:Old\nDTSTART:20310106T090000\n"
              "END:VEVENT\nEND:VCALENDAR\n");
    EXPECT_EQ(await(calendar->calendarNamed(u"Calendar"_s)), u"Personal"_s);
    EXPECT_THAT(eventLines(), testing::Contains("6 09:00 Old"));
    // A second folder is enough, even an empty one: now only the folder's events are listed.
    QDir(folder).mkdir(u"Work"_s);
    EXPECT_THAT(eventLines(), ElementsAre("6 09:00 Old"));
    // Otherwise the following tests would no longer see Evolution's calendars.
    QDir(folder).removeRecursively();
}

// GNOME installs the service's D-Bus name even if the package with the program is missing.
TEST_F(EvolutionCalendarsTest, RequiresAnInstalledCalendarService)
{
    // The user's folder of services comes before the system's, so this entry hides the working
    // one.
    const QString entry =
        QDir::homePath() + u"/.local/share/dbus-1/services/org.gnome.evolution.dataserver.Sources5.service"_s;
    writeFile(entry, "[D-BUS Service]\nName=org.gnome.evolution.dataserver.Sources5\nExec=/usr/libexec/missing\n");
    EXPECT_FALSE(await(calendar->calendarsForEvents()).contains(u"Personal"_s));
    // Brings the working service back, which has to be noticed by the same Calendar.
    QFile::remove(entry);
    EXPECT_TRUE(await(calendar->calendarsForEvents()).contains(u"Personal"_s));
}

TEST_F(EvolutionCalendarsTest, DistinguishesCalendarsWithTheSameName)
{
    const QString service = u"org.gnome.evolution.dataserver."_s;
    // Qt can't send this type of map over D-Bus until it's registered.
    qDBusRegisterMetaType<QMap<QString, QString>>();
    // The key becomes the new source's ID, and only that tells it apart from the first Personal.
    const QMap<QString, QString> twin{
        {u"twin"_s, u"[Data Source]\nDisplayName=Personal\nParent=local-stub\n[Calendar]\nBackendName=local\n"_s}};
    QDBusMessage create =
        QDBusMessage::createMethodCall(service + u"Sources5"_s, u"/org/gnome/evolution/dataserver/SourceManager"_s,
                                       service + u"SourceManager"_s, u"CreateSources"_s);
    QDBusConnection::sessionBus().call(create << QVariant::fromValue(twin));
    const QStringList names = await(calendar->calendarsForEvents());
    ASSERT_EQ(names.size(), 2);
    // Each name that is offered has to lead back to the same calendar when it's passed in again.
    for (const QString& name : names)
        EXPECT_EQ(await(calendar->calendarNamed(name)), name);
}
