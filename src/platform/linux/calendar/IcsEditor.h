#pragma once

#include "platform/Calendar.h"
#include "platform/linux/calendar/IcsFile.h"
#include "platform/linux/calendar/IcsSource.h"
#include "platform/linux/calendar/IcsText.h"

/// One change of one iCalendar file: read, edit, save. Everything that the change doesn't concern stays byte for byte.
/// Each call blocks, and throws an Error when it can't be done.
class IcsEditor
{
public:
    /// Fails when the file is read-only. One that doesn't exist begins as an empty calendar.
    explicit IcsEditor(const QString& path);

    /// An event that was removed has, but for what the new one says, its old lines again.
    void add(const CalendarEvent& event, const std::optional<IcsText>& removed = {});
    /// Fails when the event is no longer as it was read, or can't be changed alone.
    void checkEditable(const CalendarEvent& event) const;
    void change(const CalendarEvent& event, const CalendarChange& change);
    /// Returns its lines.
    IcsText remove(const CalendarEvent& event);
    /// Takes back the removal of an occurrence. False when its series doesn't tell of that.
    bool putBack(const CalendarEvent& event, const IcsText& removed);

    /// Fails when another program has written the file meanwhile.
    void save(bool removesEmptyFile = false);

private:
    IcsText& textOf(const IcsEvent& event);
    /// What describes this one occurrence, without what makes a series.
    IcsText singleOf(const CalendarEvent& event);
    void apply(const CalendarChange& change, const CalendarEvent& event, const IcsEvent& source, IcsText& text,
               bool writesTimes) const;

    const std::unique_ptr<const IcsSource> m_source;
    const QByteArray m_original;
    IcsFile m_file;
    IcsText m_text;
};
