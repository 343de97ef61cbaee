/*
 * Checks which calendar reminders are shown, when, and that none is shown twice. `remind` writes
 * events to a temporary calendar folder, and `shownNow` starts a new notifier on it with the
 * test's own clock and returns the titles it showed. Tests move `now` between such starts. The
 * scripted notifier is shared by the whole suite, so its list is cleared before each use.
 */
#include "workflows/scheduler/ReminderNotifier.h"

#include "base/Files.h"
#include "config/Settings.h"
#include "platform/Calendar.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedNotifier.h"
#include "support/ScriptedSecretStore.h"
#include "support/ShownAlert.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
struct ReminderNotifierTest : testing::Test
{
    static inline ScriptedNotifier* notifier = nullptr;
    QTemporaryDir folder;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    Settings settings{folder.filePath(u"settings.json"_s), keychain};
    QDateTime now = QDateTime(QDate(2031, 1, 15), QTime(9, 0));

    static void SetUpTestSuite() { notifier = install<Notifier, ScriptedNotifier>(); }

    ReminderNotifierTest()
    {
        notifier->shown.clear();
        settings.calendarFolder.set(folder.filePath(u"calendars"_s));
    }

    void remind(const QString& title, const QDateTime& due)
    {
        // The reminder is due 15 minutes before the event starts, and the event lasts another 15
        // minutes.
        const CalendarEvent event{
            .title = title, .start = due.addSecs(900), .end = due.addSecs(1800), .reminders = {due}};
        await(Calendar::inFolder(settings.calendarFolder())->add(event, {}));
    }

    /// The reminders that Quorin shows right after it was started.
    std::vector<std::string> shownNow()
    {
        // Each call builds a new notifier, as a restart would. What was already shown must
        // therefore be remembered outside of it, or later calls would repeat it.
        ReminderNotifier reminders(settings, [this] { return now; });
        notifier->shown.clear();
        await(reminders.showDueReminders());
        // The second pass must add nothing, or a title would be listed twice.
        await(reminders.showDueReminders());
        std::vector<std::string> titles;
        for (const auto& notification : notifier->shown)
            titles.push_back(notification.title.toStdString());
        return titles;
    }
};
} // namespace

TEST_F(ReminderNotifierTest, ShowsRemindersMissedInTheLastWeek)
{
    remind(u"Tomorrow"_s, now.addDays(1));
    EXPECT_THAT(shownNow(), IsEmpty());
    // The clock is now three days past the reminder, which is within a week. The later one is
    // eight days old and is left out.
    now = now.addDays(4);
    EXPECT_THAT(shownNow(), ElementsAre("Tomorrow"));
    now = now.addDays(3);
    EXPECT_THAT(shownNow(), IsEmpty());
    remind(u"Long ago"_s, now.addDays(-8));
    EXPECT_THAT(shownNow(), IsEmpty());
}

TEST_F(ReminderNotifierTest, ShowsRecentRemindersOnce)
{
    remind(u"In the night"_s, now.addSecs(-8 * 3600));
    remind(u"Soon"_s, now.addSecs(60));
    EXPECT_THAT(shownNow(), ElementsAre("In the night"));
    EXPECT_THAT(shownNow(), IsEmpty());
    now = now.addSecs(60);
    EXPECT_THAT(shownNow(), ElementsAre("Soon"));
    // The hours add up: from 9:01, the clock goes to 8:01 and 10:01 on the next day, and then back
    // to 7:01.
    for (const int hours : {23, 2, -3}) { // -3 means that the clock was set back
        now = now.addSecs(hours * 3600);
        EXPECT_THAT(shownNow(), IsEmpty());
    }
}

TEST_F(ReminderNotifierTest, DoesNotRepeatRemindersInAnotherTimeZone)
{
    const QDateTime due = now.addSecs(-3600);
    const QDateTime midnight = now.date().startOfDay();
    await(Calendar::inFolder(settings.calendarFolder())
              ->add({.title = u"Holiday"_s,
                     .start = midnight,
                     .end = midnight.addDays(1),
                     .isAllDay = true,
                     .reminders = {due}},
                    {}));
    remind(u"Call"_s, due);
    EXPECT_EQ(shownNow().size(), 2);
    for (const char* zone : {"America/New_York", "Asia/Tokyo"}) {
        qputenv("TZ", zone);
        // Makes the C library read `TZ` again. An all-day event is tied to a date, so its start is
        // a different moment in each zone.
        tzset();
        EXPECT_THAT(shownNow(), IsEmpty()) << zone;
    }
}

TEST_F(ReminderNotifierTest, WaitsForTheNextReminder)
{
    ReminderNotifier reminders(settings, [] { return QDateTime::currentDateTimeUtc(); });
    remind(u"Tea"_s, QDateTime::currentDateTime().addSecs(2));
    await(reminders.showDueReminders());
    EXPECT_TRUE(notifier->shown.isEmpty());
    EXPECT_TRUE(waitUntil([] { return !notifier->shown.isEmpty(); }));
    EXPECT_EQ(notifier->shown[0].sound, Notifier::Sound::alarm);
}

TEST_F(ReminderNotifierTest, OpensAWindowIfNotificationsFail)
{
    remind(u"Tea"_s, now);
    notifier->isFailing = true;
    shownNow();
    // Later tests share this notifier, so it must work again before an assertion can end the test.
    notifier->isFailing = false;
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(shownText().startsWith(u"Tea"));
    shownAlert()->reject();
}

TEST_F(ReminderNotifierTest, IgnoresRemindersFromOtherCalendars)
{
    // Without a DTEND, the event ends when it starts, so the alarm related to its end is due at
    // 9:00, which is `now`. Both files have the same UID and differ only in the title, which
    // replaces the percent sign.
    const QByteArray event = "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:a\nSUMMARY:%\nDTSTART:20310115T090000\nBEGIN:VALARM\n"
                             "ACTION:DISPLAY\nTRIGGER;RELATED=END:PT0S\nEND:VALARM\nBEGIN:VALARM\nACTION:EMAIL\n"
                             "TRIGGER:PT0S\nEND:VALARM\nEND:VEVENT\nEND:VCALENDAR\n";
    for (const char* calendar : {"Calendar", "Work"})
        writeFile(settings.calendarFolder() + u"/%1/a.ics"_s.arg(QLatin1String(calendar)),
                  QByteArray(event).replace("%", calendar));
    EXPECT_THAT(shownNow(), ElementsAre("Calendar"));
}
