#pragma once

#include "platform/CalendarEvent.h"
#include "platform/MailMessage.h"

/// The numbered lists that the user has seen, so that they can refer to an entry by its number. A list is missing if
/// they haven't seen one of its kind.
struct NumberedLists
{
    std::optional<QList<MailMessage>> mails = {};
    std::optional<QList<CalendarEvent>> events = {};

    /// Newer lists replace older ones of the same kind.
    void update(const NumberedLists& newer)
    {
        if (newer.mails)
            mails = newer.mails;
        if (newer.events)
            events = newer.events;
    }

    bool operator==(const NumberedLists&) const = default;
};
