#pragma once

#include "platform/CalendarEvent.h"

/// What the model and the user get to read about a meeting. An invitation's texts are cut to a length that both can.
namespace BriefingText {
struct Thread
{
    QString address;
    QString mails;
};

QString title(const CalendarEvent& event);
/// Of all attendees that have one, in the event's order.
QStringList extractAttendeeEmails(const CalendarEvent& event);

/// The facts and the mails, as Markdown.
QString meetingData(const CalendarEvent& event, const QList<Thread>& threads);
QString prompt(const CalendarEvent& event, const QString& meetingData);

/// What stands above the briefing in the chat.
QString question(const CalendarEvent& event);
/// The notification's body, with the minutes that are left.
QString announcement(const CalendarEvent& event, const QDateTime& now);
} // namespace BriefingText
