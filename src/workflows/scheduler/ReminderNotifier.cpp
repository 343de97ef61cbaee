#include "workflows/scheduler/ReminderNotifier.h"

#include "actions/calendar/EventText.h"
#include "base/Error.h"
#include "config/Settings.h"
#include "platform/Notifier.h"
#include "ui/windows/Alert.h"

using namespace Qt::StringLiterals;

namespace {
const QString shownKey = u"shownReminders"_s; // each entry begins with the reminder's time
constexpr int maxDaysLate = 7;                ///< the computer may have been off for a vacation

Task<> show(CalendarEvent event)
{
    const QString title = EventText::title(event);
    const QString time = EventText::description(event).section(u'\n', 1, 1);
    bool isShown = Notifier::shared().isAvailable();
    try {
        if (isShown)
            co_await Notifier::shared().show(title, time, {}, Notifier::Sound::alarm);
    } catch (const Error&) { // the service only starts on demand, which fails if it's for another desktop
        isShown = false;
    }
    if (!isShown)
        co_await warn(title, time, nullptr, {}, true);
}
} // namespace

ReminderNotifier& ReminderNotifier::shared()
{
    static auto* const instance =
        new ReminderNotifier(Settings::shared(), [] { return QDateTime::currentDateTimeUtc(); });
    return *instance;
}

ReminderNotifier::ReminderNotifier(Settings& settings, WallClock now)
    : m_settings(settings), m_now(std::move(now)), m_calendar(Calendar::inFolder(settings.calendarFolder()))
{
    m_reminderTimer.setTimerType(Qt::PreciseTimer);
    connect(&m_reminderTimer, &QTimer::timeout, this, [this] { start(showDueReminders(), "showing reminders"); });
    m_reminderTimer.start(1min); // wait, because calendar programs also start with the desktop
}

Task<> ReminderNotifier::showDueReminders()
{
    m_reminderTimer.start(1min); // in case a calendar doesn't answer
    const bool readsOtherCalendars = m_settings.automationEnabled() && m_settings.automationCalendarEnabled();
    const QList<CalendarEvent> events =
        co_await m_calendar->unshownReminders(m_now().addDays(-maxDaysLate), m_now().addDays(7),
                                              readsOtherCalendars ? std::optional(m_launchTime) : std::nullopt);

    std::chrono::milliseconds wait = 1h;
    const QStringList previouslyShown = m_settings.file().value<QStringList>(shownKey);
    QStringList shown = previouslyShown;
    // Remember shown reminders for a day longer than necessary, in case the clock was wrong and is set back.
    shown.removeIf(
        [&](const QString& key) { return key < m_now().toUTC().addDays(-maxDaysLate - 1).toString(Qt::ISODate); });
    for (const CalendarEvent& event : events) {
        const QDateTime due = event.reminders.first().toUTC();
        // When the user travels, the reminders of all-day events keep their local time.
        const QString key = (event.isAllDay ? due.toLocalTime() : due).toString(Qt::ISODate) + u' ' + event.id;
        if (due > m_now()) { // a minute at most, because timers don't notice when the computer sleeps
            wait = std::min({wait, 60'000ms, std::chrono::milliseconds(m_now().msecsTo(due))});
        } else if (!previouslyShown.contains(key)) {
            shown << key;
            start(show(event), "showing a reminder");
        }
    }
    if (shown != previouslyShown)
        m_settings.file().setValue(shownKey, shown);
    m_reminderTimer.start(wait);
}
