#pragma once

#include "platform/Calendar.h"
#include "platform/linux/calendar/IcsFile.h"
#include "platform/linux/calendar/IcsSource.h"
#include "platform/linux/calendar/IcsText.h"

/// Makes one change to an iCalendar file: reads, edits, and saves it. Everything else in the file stays exactly as it
/// is. The calls block, and throw an Error if something isn't possible.
class IcsEditor
{
public:
    /// Fails if the file is read-only. If it doesn't exist, starts with an empty calendar.
    explicit IcsEditor(const QString& path);

    /// If the event was removed earlier, its old lines are restored, except for what the new event changes.
    void add(const CalendarEvent& event, const std::optional<IcsText>& removed = {});
    /// Throws an Error if the event has changed since it was read.
    void checkEditable(const CalendarEvent& event) const;
    void change(const CalendarEvent& event, const CalendarChange& change);
    /// Removes the event, and returns its lines.
    IcsText remove(const CalendarEvent& event);

    /// Fails if another program has changed the file in the meantime.
    void save(bool removesEmptyFile = false);

private:
    IcsText& textOf(const IcsEvent& event);
    /// The lines for only this occurrence, without the properties that make an event repeat.
    IcsText singleOccurrence(const CalendarEvent& event);
    void apply(const CalendarChange& change, const CalendarEvent& event, const IcsEvent& source, IcsText& text,
               bool writesTimes) const;

    const std::unique_ptr<const IcsSource> m_source;
    const QByteArray m_originalText;
    IcsFile m_file;
    IcsText m_text;
};
