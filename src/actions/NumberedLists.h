#pragma once

#include "platform/CalendarEvent.h"
#include "platform/MailMessage.h"

/// What the user has read in lists with numbers, by which they name an entry. Nothing where they have read none.
struct NumberedLists
{
    std::optional<QList<MailMessage>> mails = {};
    std::optional<QList<CalendarEvent>> events = {};

    /// A newer list takes the place of its kind.
    void take(const NumberedLists& newer)
    {
        if (newer.mails)
            mails = newer.mails;
        if (newer.events)
            events = newer.events;
    }

    bool operator==(const NumberedLists&) const = default;
};
