#pragma once

#include "platform/CalendarEvent.h"

/// What the model and the user read about a meeting. Long text in an invitation is cut off for both.
namespace BriefingText {
/// The recent emails with one attendee, as Markdown.
struct Thread
{
    QString address;
    QString mails;
};

QString title(const CalendarEvent& event);
/// The addresses of all attendees who have one, in the event's order.
QStringList extractAttendeeEmails(const CalendarEvent& event);

/// The meeting's details and the emails, as Markdown.
QString meetingData(const CalendarEvent& event, const QList<Thread>& threads);
QString prompt(const CalendarEvent& event, const QString& meetingData);

/// The question above the briefing in the chat.
QString question(const CalendarEvent& event);
/// The text of the notification, with the minutes until the meeting.
QString announcement(const CalendarEvent& event, const QDateTime& now);
} // namespace BriefingText
