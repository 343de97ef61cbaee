#pragma once

#include "platform/linux/calendar/IcsEvent.h"

/// The events of one iCalendar file, as libical reads them.
struct IcsFile
{
    static constexpr qint64 largest = 64 << 20; ///< in bytes; libical needs ten times as much memory

    QString path = {};
    QList<IcsEvent> events = {};
    qsizetype componentCount = 0; ///< of its VEVENTs, the unreadable ones included
    IcsZones zones = {};

    /// Nothing when the text is cut off or is no calendar.
    static std::optional<IcsFile> parse(const QString& path, const QByteArray& text);

    /// Those that overlap the time, in no order. A series that has many gives just over `limit`, its earliest.
    QList<CalendarEvent> occurrences(const QDateTime& from, const QDateTime& to, qsizetype limit) const;
    /// Those of which a reminder falls due after `from` and until `to`, each with that one.
    QList<CalendarEvent> reminders(const QDateTime& from, const QDateTime& to) const;
    /// The event or occurrence as this file has it.
    std::optional<CalendarEvent> current(const CalendarEvent& event) const;
    /// The event with this id; of a series the next occurrence.
    std::optional<CalendarEvent> find(const QString& id) const;

    /// The VEVENT of the whole event or series, and the one that stands for a single occurrence of it. May be null.
    const IcsEvent* master(const QString& id) const;
    const IcsEvent* exception(const QString& id, const QDateTime& occurrence) const;
    /// What describes an occurrence without a VEVENT of its own: the last change of all following ones, or the series.
    const IcsEvent& sourceOf(const IcsEvent& series, const QDateTime& occurrence) const;
};
