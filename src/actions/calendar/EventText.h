#pragma once

#include "platform/Calendar.h"

/// Events in words.
namespace EventText {
/// The numbered list, as Markdown, and what is missing from it.
QString formatEvents(const CalendarListing& listing);

/// The title and when it is, as the user writes dates.
QString description(const CalendarEvent& event);
} // namespace EventText
