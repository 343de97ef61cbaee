/*
 * Runs Calendar on iCalendar files that the tests write, and on a folder shared with khal. Each
 * test gets a temporary folder of its own; write() replaces Home.ics in it, listing() asks for the
 * events of March 29 to 31, 2025, and eventLines() turns them into local times to compare. Changes
 * start from an event taken out of a listing, which tells change() and remove() which occurrence
 * is meant, and the test then lists again or reads the file's text to see what was kept. Refused
 * changes arrive as an Error when their result is awaited.
 */
#include "platform/Calendar.h"

#include "base/Files.h"
#include "support/Await.h"
#include "support/FullDisk.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::HasSubstr;
using Lines = std::vector<std::string>;

namespace {
// Gives a local time, so it depends on the time zone that the fixture's constructor sets and must
// not be called before that.
QDateTime march(int day, int hour = 0)
{
    return {QDate(2025, 3, day), QTime(hour, 0)};
}

// Adds no end and no summary of its own. Events in one file share the UID "u" unless another is
// passed, and that is how a moved occurrence is tied to its series.
QByteArray event(const QByteArray& lines, const QByteArray& uid = "u")
{
    return "BEGIN:VEVENT\nUID:" + uid + '\n' + lines + "\nEND:VEVENT\n";
}

// An endless series with things a rewrite could lose or confuse: an unknown property whose quoted
// parameter contains a colon, an empty location, and an alarm whose DESCRIPTION isn't the event's.
const QByteArray daily = event("SUMMARY:Daily\nDTSTART;TZID=Europe/Berlin:20200101T090000\nDURATION:PT1H\n"
                               "RRULE:FREQ=DAILY\nNOVELTY;ODD=\"a:b\":1\nLOCATION:\nBEGIN:VALARM\nACTION:DISPLAY\n"
                               "TRIGGER:-PT5M\nDESCRIPTION:Ring\nEND:VALARM");

/// The user is in Berlin, where daylight saving time begins on March 30, 2025.
struct CalendarTest : testing::Test
{
    // Has to be declared first, because the next two members are initialized from its path.
    QTemporaryDir folder;
    std::unique_ptr<Calendar> calendar = Calendar::inFolder(folder.path());
    QString file = folder.filePath(u"Home.ics"_s);

    CalendarTest()
    {
        // The C library may keep the time zone it read earlier, so tzset() has to follow the
        // change of the variable.
        qputenv("TZ", "Europe/Berlin");
        tzset();
    }

    void write(const QByteArray& components)
    {
        writeFile(file, "BEGIN:VCALENDAR\nVERSION:2.0\nPRODID:test\n" + components + "END:VCALENDAR\n");
    }

    // The end is 23:00 on March 31, so an event at 20:00 on that day still counts.
    CalendarListing listing() { return await(calendar->events(march(29), march(31, 23), {})); }

    /// The events from March 29 to 31, as "29 09:00-29 10:00 Title".
    Lines eventLines()
    {
        // Without a title, the pattern leaves a space after the end time. It is trimmed, so an
        // expected line can stop there.
        Lines lines;
        for (const CalendarEvent& event : listing().events)
            lines.push_back(u"%1-%2 %3"_s
                                .arg(event.start.toLocalTime().toString(u"d HH:mm"),
                                     event.end.toLocalTime().toString(u"d HH:mm"), event.title)
                                .trimmed()
                                .toStdString());
        return lines;
    }

    // Runs khal with a configuration and a database that last for one call, so it has to read the
    // events from the files in Work again each time.
    std::string khal(const QStringList& arguments)
    {
        const QTemporaryDir khalFolder;
        // QString::arg() only fills in the places with a number, so %H or %Y reach khal unchanged.
        const QString configuration =
            u"[calendars]\n[[Work]]\npath = %1/Work\n[sqlite]\npath = %2/db\n[locale]\nlocal_timezone = Europe/Berlin\n"
            "default_timezone = Europe/Berlin\ntimeformat = %H:%M\ndateformat = %Y-%m-%d\nlongdateformat = %Y-%m-%d\n"
            "datetimeformat = %Y-%m-%d %H:%M\nlongdatetimeformat = %Y-%m-%d %H:%M\n"_s.arg(folder.path(),
                                                                                           khalFolder.path());
        writeFile(khalFolder.filePath(u"config"_s), configuration.toUtf8());
        QProcess process;
        process.start(u"khal"_s, QStringList{u"-c"_s, khalFolder.filePath(u"config"_s)} + arguments);
        // Waits up to 100 seconds. A failure is reported with khal's own error text, but the test
        // goes on with whatever khal has printed.
        EXPECT_TRUE(process.waitForFinished(100'000) && process.exitCode() == 0)
            << process.readAllStandardError().data();
        return process.readAllStandardOutput().toStdString();
    }
};
} // namespace

TEST_F(CalendarTest, ReadsTimeZonesAndRecurrences)
{
    // Office is five hours ahead of UTC all year: 09:00 there is 04:00 UTC, which is 05:00 in
    // Berlin on March 29.
    const QByteArray ownZone = "BEGIN:VTIMEZONE\nTZID:Office\nBEGIN:STANDARD\nDTSTART:19700101T000000\n"
                               "TZOFFSETFROM:+0500\nTZOFFSETTO:+0500\nEND:STANDARD\nEND:VTIMEZONE\n";
    // Old changes its clocks on the same Sundays as Berlin. 09:00 is 04:00 UTC on March 29 and
    // 03:00 UTC on March 31, and both are 05:00 in Berlin.
    const QByteArray changingZone =
        "BEGIN:VTIMEZONE\nTZID:Old\nBEGIN:STANDARD\nDTSTART:00010101T030000\nRRULE:FREQ=YEARLY;BYDAY=-1SU;BYMONTH=10\n"
        "TZOFFSETFROM:+0600\nTZOFFSETTO:+0500\nEND:STANDARD\nBEGIN:DAYLIGHT\nDTSTART:00010101T020000\n"
        "RRULE:FREQ=YEARLY;BYDAY=-1SU;BYMONTH=3\nTZOFFSETFROM:+0500\nTZOFFSETTO:+0600\nEND:DAYLIGHT\nEND:VTIMEZONE\n";
    // Times without a known zone count as the user's. 08:00 UTC is 09:00 on March 29 but 10:00 on
    // March 30, after the clocks change. An all-day event without an end lasts one day, so one on
    // March 28 ends just before the range. COUNT includes the first event: two per weekend from
    // March 30, 2024, make 104 in 52 weeks, so the 105th is March 29, 2025, and the 30th is left
    // out. Rules for February 30 never match, and the search for a match has to end anyway. If two
    // zones share a name, the first one counts.
    const std::pair<QByteArray, Lines> cases[] = {
        {event("DTSTART:20250329T090000\nDTEND:20250329T100000"), {"29 09:00-29 10:00"}},
        {event("DTSTART;TZID=Nowhere:20250329T090000\nDURATION:PT2H"), {"29 09:00-29 11:00"}},
        {event("DTSTART;TZID=Eastern Standard Time:20250329T090000"), {"29 14:00-29 14:00"}},
        {ownZone + event("DTSTART;TZID=Office:20250329T090000"), {"29 05:00-29 05:00"}},
        {event("DTSTART;VALUE=DATE:20250330\nDTEND;VALUE=DATE:20250331"), {"30 00:00-31 00:00"}},
        {event("DTSTART;VALUE=DATE:20250328"), {}},
        {event("DTSTART;VALUE=DATE:19800329\nRRULE:FREQ=YEARLY"), {"29 00:00-30 00:00"}},
        {event("DTSTART:20250329T090000\nDTEND:20250301T090000"), {"29 09:00-29 09:00"}},
        {event("DTSTART:20250329T090000\nSTATUS:CANCELLED") + event("SUMMARY:No start", "v"), {}},
        {event("DTSTART:20250327T080000Z\nRRULE:FREQ=DAILY;COUNT=4"), {"29 09:00-29 09:00", "30 10:00-30 10:00"}},
        {event("DTSTART;TZID=Europe/Berlin:20250301T090000\nRRULE:FREQ=DAILY;UNTIL=20250330T070000Z"),
         {"29 09:00-29 09:00", "30 09:00-30 09:00"}},
        {event("DTSTART:20200106T090000\nRRULE:FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,SA"), {"29 09:00-29 09:00"}},
        {event("DTSTART:20250101T090000\nRRULE:FREQ=DAILY\nEXDATE:20250329T080000Z,20250331T070000Z\n"
               "RDATE:20250331T200000"),
         {"30 09:00-30 09:00", "31 20:00-31 20:00"}},
        {daily + event("RECURRENCE-ID:20250330T070000Z\nDTSTART:20250330T150000\nSUMMARY:Moved"),
         {"29 09:00-29 10:00 Daily", "30 15:00-30 15:00 Moved", "31 09:00-31 10:00 Daily"}},
        {event("DTSTART:20250329T090000" + QByteArray("\nRRULE:FREQ=SECONDLY;BYMONTH=2").repeated(500)),
         {"29 09:00-29 09:00"}},
        {event("DTSTART:20200101T090000\nRRULE:FREQ=HOURLY;BYMONTH=2;BYMONTHDAY=30"), {}},
        {event("DTSTART:19800101T090000\nRRULE:FREQ=SECONDLY;COUNT=2;BYMONTH=2;BYMONTHDAY=30"), {}},
        {event("DTSTART:20250329T090000\nRRULE:FREQ=MONTHLY;BYSETPOS=5;RSCALE=CHINESE"), {"29 09:00-29 09:00"}},
        {event("DTSTART:20250329T090000\nRRULE:FREQ=YEARLY;BYMONTH=12L;RSCALE=CHINESE"), {"29 09:00-29 09:00"}},
        {event("DTSTART:20240409T090000\nRRULE:RSCALE=CHINESE;FREQ=YEARLY"), {"29 09:00-29 09:00"}},
        {event("DTSTART:20250131T090000\nRRULE:FREQ=MONTHLY;BYDAY=-1SA;BYMONTH=3"), {"29 09:00-29 09:00"}},
        {event("DTSTART:15000229T090000\nRRULE:FREQ=YEARLY;INTERVAL=400"), {}},
        {event("DTSTART:20120707T090000\nRRULE:FREQ=YEARLY;BYWEEKNO=13"), {"29 09:00-29 09:00"}},
        {event("DTSTART:20240131T090000\nRRULE:FREQ=MONTHLY"), {"31 09:00-31 09:00"}},
        {event("DTSTART:20240330T090000\nRRULE:FREQ=WEEKLY;BYDAY=SA,SU;COUNT=105"), {"29 09:00-29 09:00"}},
        {event("DTSTART:18000101T090000\nRRULE:FREQ=MONTHLY").repeated(500) +
             event("DTSTART:20000101T090000\nRRULE:FREQ=DAILY;COUNT=9000", "v").repeated(100) +
             event("DTSTART:18000331T100000\nRRULE:FREQ=MONTHLY", "w"),
         {"31 10:00-31 10:00"}},
        {event("DTSTART:20240101T090000\nRRULE:FREQ=MONTHLY;BYDAY=6MO").repeated(1000) +
             event("DTSTART:20240101T090000\nRRULE:FREQ=SECONDLY;BYMONTH=2", "v").repeated(20) +
             event("DTSTART:20240331T090000\nRRULE:FREQ=DAILY;INTERVAL=365", "w"),
         {"31 09:00-31 09:00"}},
        {"BEGIN:VTIMEZONE\nTZID:Odd\nBEGIN:STANDARD\nDTSTART:19700101T000000\nRRULE:FREQ=SECONDLY\n"
         "TZOFFSETFROM:+0500\nTZOFFSETTO:+0500\nEND:STANDARD\nEND:VTIMEZONE\n" +
             event("DTSTART;TZID=Odd:20250329T090000"),
         {"29 05:00-29 05:00"}},
        {changingZone + event("DTSTART;TZID=Old:20250329T090000") + event("DTSTART;TZID=Old:20250331T090000", "v"),
         {"29 05:00-29 05:00", "31 05:00-31 05:00"}},
        {changingZone + QByteArray(changingZone).replace("+05", "+03") +
             event("DTSTART;TZID=Old:20250329T090000\nRRULE:FREQ=YEARLY;UNTIL=50200101T000000Z").repeated(30),
         Lines(30, "29 05:00-29 05:00")},
        {event("DTSTART:20250329T090000\nATTACH;ENCODING=BASE64;VALUE=BINARY:" + QByteArray(24 << 20, 'a')),
         {"29 09:00-29 09:00"}},
    };
    // All cases use the same Calendar and the same file name, so each one also needs the previous
    // contents to be forgotten.
    for (const auto& [components, expected] : cases) {
        write(components);
        EXPECT_EQ(eventLines(), expected) << components.data();
    }
}

TEST_F(CalendarTest, LimitsEndlessRecurrences)
{
    // More than 1.7 billion occurrences come before the range, and the range itself holds 70
    // hours, or 252,000 seconds. The listing has to begin at its first second and stop at the
    // limit, rather than use the limit up on 1970.
    write(event("DTSTART:19700101T000000Z\nRRULE:FREQ=SECONDLY"));
    const CalendarListing endless = listing();
    EXPECT_TRUE(endless.isTruncated);
    EXPECT_EQ(endless.events.size(), CalendarListing::limit);
    // value() gives an empty event if the list is empty, so a failure above doesn't turn into a
    // crash here.
    EXPECT_EQ(endless.events.value(0).start, march(29));
}

TEST_F(CalendarTest, ChangesOneOccurrenceAndPreservesUnknownData)
{
    // Neither component is an event, and one is of an unknown kind with a folded line. Both have
    // to come out byte for byte.
    const QByteArray otherComponents =
        "BEGIN:VFUTURE\nWHAT:ever\n folded\nEND:VFUTURE\nBEGIN:VTODO\nUID:t\nEND:VTODO\n";
    write(otherComponents + daily);
    // Only March 30 is changed. The title has to be escaped, or its second line would end the
    // event early in the file. The start isn't set, so it stays at 09:00.
    await(calendar->change(listing().events[1], {.title = u"A, b;\nEND:VEVENT"_s, .end = march(30, 12)}));
    // Changes the occurrence that already differs from its series. The title and the end at 12:00
    // have to remain from the first change.
    await(calendar->change(listing().events[1], {.start = march(30, 11), .notes = u"Later"_s}));
    await(calendar->remove(listing().events[0]));
    EXPECT_THAT(eventLines(), ElementsAre("30 11:00-30 12:00 A, b;\nEND:VEVENT", "31 09:00-31 10:00 Daily"));
    const QByteArray text = readFile(file);
    EXPECT_TRUE(text.contains(otherComponents));
    // Once in the series and once in the changed occurrence, which has to take over the properties
    // that Calendar doesn't know.
    EXPECT_EQ(text.count("NOVELTY;ODD=\"a:b\":1\nLOCATION:\n"), 2);
    // The new notes replace the event's description, not the one inside its alarm.
    EXPECT_EQ(text.count("DESCRIPTION:Ring\nEND:VALARM"), 2);

    // Removes the changed occurrence. The series must not fill the gap with its usual 09:00 event
    // on March 30.
    await(calendar->remove(listing().events[0]));
    EXPECT_THAT(eventLines(), ElementsAre("31 09:00-31 10:00 Daily"));
    // The series began in 2020, so find() must not simply return its first occurrence, which is
    // long over.
    EXPECT_GT(await(calendar->find(u"u"_s)).value().end, QDateTime::currentDateTime());
}

TEST_F(CalendarTest, PreservesAllDayEventsUnlessATimeIsSet)
{
    write(event("DTSTART;VALUE=DATE:20250329"));
    // Both times are at midnight, so the event can move by a day and remain an all-day event.
    await(calendar->change(listing().events[0], {.start = march(30), .end = march(31)}));
    EXPECT_TRUE(listing().events[0].isAllDay);
    // A start at 09:00 can't be kept as a date. The event gets times, and its untouched end
    // becomes midnight on March 31.
    await(calendar->change(listing().events[0], {.start = march(30, 9)}));
    EXPECT_THAT(eventLines(), ElementsAre("30 09:00-31 00:00"));
}

TEST_F(CalendarTest, AddsEventsToNewOrExistingFiles)
{
    const CalendarEvent lunch{.title = u"Lunch"_s, .start = march(29, 12), .end = march(29, 13)};
    // There is no calendar yet and none is named, so add() has to create the folder "Calendar"
    // with a file for the event.
    await(calendar->add(lunch, {}));
    const QDir newFolder(folder.filePath(u"Calendar"_s));
    EXPECT_EQ(newFolder.entryList({u"*.ics"_s}).size(), 1);
    // The new file held nothing but this event, so it has to go as well.
    await(calendar->remove(listing().events[0]));
    EXPECT_TRUE(newFolder.isEmpty());

    // An existing calendar without events. Its name is the file's name without the suffix.
    write({});
    await(calendar->add(lunch, u"Home"_s));
    EXPECT_EQ(listing().events.value(0).file, file);
    await(calendar->remove(listing().events[0]));
    // Unlike the file made for a single event, Home.ics is the calendar itself and has to outlast
    // its last event.
    EXPECT_TRUE(QFile::exists(file));
    EXPECT_EQ(eventLines(), Lines());
}

TEST_F(CalendarTest, RefusesUnsafeChanges)
{
    // Takes the call as a function, so that it runs inside the matcher and an error is caught
    // whether it comes from the call or from await(). The file must have the same bytes
    // afterwards.
    const auto expectRefusal = [this](const auto& call, const char* text) {
        const QByteArray before = readFile(file);
        EXPECT_THAT([&] { await(call()); }, testing::ThrowsMessage<Error>(HasSubstr(text)));
        EXPECT_EQ(readFile(file), before);
    };
    write(event("DTSTART:20250329T090000"));
    // Kept through all the following steps, although the file changes under it.
    const CalendarEvent savedEvent = listing().events[0];
    // The event still ends at 09:00 on March 29, two days before the new start.
    expectRefusal([&] { return calendar->change(savedEvent, {.start = march(31)}); }, "end is before");

    {
        // Lasts only for this block, since the steps after it write to the file again.
        const FullDisk full;
        expectRefusal([&] { return calendar->remove(savedEvent); }, "Home.ics");
    }

    QFile::setPermissions(file, QFile::ReadOwner);
    expectRefusal([&] { return calendar->remove(savedEvent); }, "read-only");
    // Otherwise the next write() would fail.
    QFile::setPermissions(file, ownerOnly);

    // The event now starts an hour later than in savedEvent, so removing it would discard an edit
    // that the caller hasn't seen.
    write(event("DTSTART:20250329T100000"));
    expectRefusal([&] { return calendar->remove(savedEvent); }, "just been edited");

    // The last line takes 14 bytes, so cutting 20 leaves the event's own last line as "END:V".
    // Adding to such a file would make the damage permanent.
    writeFile(file, readFile(file).chopped(20));
    expectRefusal([&] { return calendar->add(savedEvent, {}); }, "incomplete");
    EXPECT_EQ(listing().unreadableFiles, QStringList{u"Home.ics"_s});

    // Grows the file to 4 GiB. The listing has to report it and go on, while add() has to say why
    // it refuses.
    QFile::resize(file, 1LL << 32);
    EXPECT_EQ(listing().unreadableFiles, QStringList{u"Home.ics"_s});
    EXPECT_THAT([&] { await(calendar->add(savedEvent, {})); }, testing::ThrowsMessage<Error>(HasSubstr("too large")));
}

TEST_F(CalendarTest, ExchangesEventsWithKhal)
{
    QDir(folder.path()).mkdir(u"Work"_s);
    // The series begins a day before the range, so three of its occurrences are listed.
    khal(u"new -a Work -r daily 2025-03-28 09:00 10:00 Frühstück"_s.split(u' '));
    EXPECT_THAT(eventLines(), ElementsAre("29 09:00-29 10:00 Frühstück", "30 09:00-30 10:00 Frühstück",
                                          "31 09:00-31 10:00 Frühstück"));

    // The sixty ö take 120 bytes in UTF-8, more than the 75 that iCalendar recommends for a line,
    // and the comma is a character that needs escaping.
    const QString longTitle = u"Grüße, "_s + QString(60, u'ö');
    await(calendar->change(listing().events[1], {.title = u"Später"_s, .start = march(30, 11), .end = march(30, 12)}));
    await(calendar->remove(listing().events[0]));
    await(calendar->add({.title = longTitle, .start = march(31, 14), .end = march(31, 15)}, {}));
    // The empty day format leaves out khal's headings. March 29 is missing because it was removed,
    // and khal has to show March 30 only at its new time.
    EXPECT_EQ(khal({u"list"_s, u"--day-format="_s, u"--format={start} {title}"_s, u"2025-03-29"_s, u"3d"_s}),
              "2025-03-30 11:00 Später\n2025-03-31 09:00 Frühstück\n2025-03-31 14:00 " + longTitle.toStdString() +
                  '\n');
}

TEST_F(CalendarTest, ReloadsChangedAndLinkedFiles)
{
    const QTemporaryDir root;
    QDir(root.path()).mkpath(u"calendars/Work"_s);
    // Hides the fixture's write(), which only knows Home.ics. The file is closed when the function
    // returns, so the next read() finds all of it.
    const auto write = [&](const QString& name, const QByteArray& title) {
        QFile file(root.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write("BEGIN:VCALENDAR\nBEGIN:VEVENT\nSUMMARY:" + title +
                   "\nDTSTART:20310115T120000Z\nEND:VEVENT\nEND:VCALENDAR\n");
    };
    // Created before there are any files, and kept to the end, so it has to notice each later
    // change by itself.
    const auto watched = Calendar::inFolder(root.filePath(u"calendars"_s));
    const auto read = [&] {
        const CalendarListing listing =
            await(watched->events(QDate(2031, 1, 1).startOfDay(), QDate(2031, 2, 1).startOfDay(), {}));
        return listing.events.value(0).title + u' ' + listing.events.value(1).title;
    };
    write(u"calendars/Work/a.ics"_s, "A");
    write(u"outside"_s, "B");
    QFile::link(root.filePath(u"outside"_s), root.filePath(u"calendars/Work/b.ics"_s));
    EXPECT_EQ(read(), u"A B"_s);
    write(u"calendars/Work/a.ics"_s, "A2");
    EXPECT_EQ(read(), u"A2 B"_s);
    // Changes only the link's target. Nothing inside the calendar folder changes, not even the
    // link.
    write(u"outside"_s, "B2");
    EXPECT_EQ(read(), u"A2 B2"_s);
}
