#pragma once

#include "platform/linux/calendar/IcsEvent.h"

/// The events in an iCalendar file, as libical reads them.
struct IcsFile
{
    static constexpr qint64 maxSize = 64 << 20; ///< in bytes; libical needs ten times as much memory to read a file

    QString path = {};
    QList<IcsEvent> events = {};  ///< sorted by UID
    qsizetype componentCount = 0; ///< the number of VEVENTs, including unreadable ones
    IcsZones zones = {};

    /// Returns nothing if the text is cut off or isn't a calendar.
    static std::optional<IcsFile> parse(const QString& path, const QByteArray& text);

    /// The occurrences that overlap this time, in no particular order. A long series returns slightly more than
    /// `limit`, earliest first.
    QList<CalendarEvent> occurrences(const QDateTime& from, const QDateTime& to, qsizetype limit) const;
    /// The occurrences with a reminder after `from` and no later than `to`. Each has only that reminder.
    QList<CalendarEvent> reminders(const QDateTime& from, const QDateTime& to) const;
    /// The event or occurrence as it is in this file.
    std::optional<CalendarEvent> current(const CalendarEvent& event) const;
    /// The event with this id. For a series, it's the next occurrence.
    std::optional<CalendarEvent> find(const QString& id) const;

    /// The VEVENT of the whole event or series, and the one that replaces a single occurrence. Either may be null.
    const IcsEvent* master(const QString& id) const;
    const IcsEvent* exception(const QString& id, const QDateTime& occurrence) const;
};
