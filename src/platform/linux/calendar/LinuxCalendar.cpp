/*
 * Runs calendar work on one dedicated thread and hands the results back as tasks. The asynchronous
 * methods of LinuxCalendar forward to the CalendarFolder methods of the same names through
 * onCalendarThread, which copies the arguments and shares ownership of the folder. An invitation
 * from an email is parsed on that same thread, but needs no folder. The checks for access problems
 * and for an unusable folder run directly in the caller's thread, and return a message for the
 * user or nothing.
 */
#include "platform/linux/calendar/LinuxCalendar.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "platform/linux/calendar/IcsText.h"
#include "platform/linux/calendar/KOrganizerCalendar.h"
#include "platform/linux/mail/ThunderbirdProfile.h"

#include <QDir>

namespace {
/// A single thread, so that changes to a file never overlap, and libical's global state isn't shared.
QThreadPool& calendarThread()
{
    // Created on first use, which is thread-safe for a static variable. The pool is never deleted,
    // so its destructor, which would wait for running work, doesn't run when the program exits.
    static auto* const pool = [] {
        auto* const created = new QThreadPool;
        created->setMaxThreadCount(1);
        return created;
    }();
    return *pool;
}

template <typename Method, typename... Arguments, typename Result = std::invoke_result_t<Method, Arguments...>>
Task<Result> onCalendarThread(Method method, Arguments... arguments)
{
    // The bound copies outlive this call, so callers may pass their own parameters. The first
    // argument is a shared pointer, which keeps the folder alive even if the LinuxCalendar is
    // destroyed while the work is still queued.
    return onWorker(std::bind_front(method, arguments...), calendarThread());
}

/// How many times the organizer has changed the appointment.
int sequenceOf(const QByteArray& invitation)
{
    std::optional<IcsText> text = IcsText::parse(invitation);
    // Only the first event counts. Text that can't be parsed, has no event, or has a sequence that
    // isn't a number gives 0, like an appointment that was never changed.
    const QList<IcsText*> events = text ? text->components("VEVENT") : QList<IcsText*>();
    return events.isEmpty() ? 0 : events.first()->value("SEQUENCE").trimmed().toInt();
}
} // namespace

std::unique_ptr<Calendar> Calendar::inFolder(const QString& folder)
{
    return std::make_unique<LinuxCalendar>(expandHome(folder));
}

Task<std::optional<CalendarInvitation>> Calendar::invitation(QByteArray part)
{
    return onWorker(
        [part]() -> std::optional<CalendarInvitation> {
            const std::optional<IcsFile> file = IcsFile::parse({}, part);
            if (!file || file->events.isEmpty())
                return {};
            const IcsEvent& first = file->events.first();
            // Set only if the first event stands for a single occurrence of a series. With the uid
            // "abc" and an occurrence at 15:00 on 15 January 2025, the id becomes
            // "abc/1736953200". Otherwise it's "abc/".
            const QString date = first.recurrenceId ? QString::number(first.recurrenceId->wall) : QString();
            const std::optional<CalendarEvent> event = file->find(first.uid);
            // If no event can be found for the uid, the invitation counts as cancelled and carries
            // an empty event.
            return CalendarInvitation{.series = first.uid,
                                      .id = first.uid + u'/' + date,
                                      .isCancelled = first.isCancelled || !event,
                                      .repeats = first.repeats(),
                                      .isChange = sequenceOf(part) > 0,
                                      .event = event.value_or(CalendarEvent())};
        },
        calendarThread());
}

std::optional<QString> Calendar::accessProblem()
{
    QStringList sentences;
    // hasOtherCalendars is only true if KOrganizer's default file exists. That is also what all()
    // needs to return an entry, so first() has one to return.
    if (!CalendarPlaces::isSynchronized() &&
        KOrganizerCalendar::hasOtherCalendars()) // vdirsyncer may provide KOrganizer's other calendars
        sentences << qtTrId("calendar.kOrganizer").arg(KOrganizerCalendar::all().first().name);
    if (ThunderbirdProfile::anyExists()) // Thunderbird locks its database while it's running
        sentences << qtTrId("calendar.thunderbird");
    return sentences.isEmpty() ? std::nullopt : std::optional(sentences.join(u' '));
}

LinuxCalendar::LinuxCalendar(const QString& folder)
    : m_path(QDir::cleanPath(folder)), m_folder(std::make_shared<CalendarFolder>(m_path))
{
}

std::optional<QString> LinuxCalendar::problem() const
{
    const QFileInfo folder(m_path);
    // A folder that doesn't exist is accepted. A relative path, a plain file, or a folder that
    // can't be read is a problem.
    if (!folder.isAbsolute() || (folder.exists() && !(folder.isDir() && folder.isReadable())))
        return qtTrId("calendar.folderUnusable").arg(m_path, AppPaths::settingsFile());
    return {};
}

Task<bool> LinuxCalendar::hasCalendars()
{
    return onCalendarThread(&CalendarFolder::hasCalendars, m_folder);
}

Task<QString> LinuxCalendar::calendarNamed(QString name)
{
    return onCalendarThread(&CalendarFolder::calendarNamed, m_folder, name);
}

Task<QStringList> LinuxCalendar::calendarsForEvents()
{
    return onCalendarThread(&CalendarFolder::calendarsForEvents, m_folder);
}

Task<QString> LinuxCalendar::calendarOf(CalendarEvent event)
{
    return onCalendarThread(&CalendarFolder::calendarOf, m_folder, event);
}

Task<CalendarListing> LinuxCalendar::events(QDateTime from, QDateTime to, QString calendarName)
{
    return onCalendarThread(&CalendarFolder::events, m_folder, from, to, calendarName);
}

Task<QList<CalendarEvent>> LinuxCalendar::unshownReminders(QDateTime from, QDateTime to,
                                                           std::optional<QDateTime> otherCalendarsSince)
{
    return onCalendarThread(&CalendarFolder::unshownReminders, m_folder, from, to, otherCalendarsSince);
}

Task<std::optional<CalendarEvent>> LinuxCalendar::find(QString id)
{
    return onCalendarThread(&CalendarFolder::find, m_folder, id);
}

Task<std::optional<CalendarEvent>> LinuxCalendar::current(CalendarEvent event)
{
    return onCalendarThread(&CalendarFolder::current, m_folder, event);
}

Task<CalendarEvent> LinuxCalendar::add(CalendarEvent event, QString calendarName)
{
    return onCalendarThread(&CalendarFolder::add, m_folder, event, calendarName);
}

Task<> LinuxCalendar::checkChangeable(CalendarEvent event)
{
    return onCalendarThread(&CalendarFolder::checkChangeable, m_folder, event);
}

Task<> LinuxCalendar::change(CalendarEvent event, CalendarChange change)
{
    return onCalendarThread(&CalendarFolder::change, m_folder, event, change);
}

Task<> LinuxCalendar::remove(CalendarEvent event)
{
    return onCalendarThread(&CalendarFolder::remove, m_folder, event);
}
