#pragma once

#include <QDateTime>

/// When a meeting begins, according to an email.
struct MeetingTime
{
    QDateTime start = {};       ///< invalid if there's no day; 9:00 if there's no hour
    bool isCertain = false;     ///< day and hour are given and in the future, and the time zone is the user's
    bool isInOtherZone = false; ///< the text names a different time zone; `start` has the hour as it's written

    /// Finds the words in an email that say when the meeting is: an ISO time, otherwise the first written-out date with
    /// an hour, otherwise the first date. Ignores quoted emails.
    static QString find(const QString& mail);

    /// Interprets the words that `find` returns. Without a time zone, the time is local. Without a year, the date is
    /// the next such day.
    static MeetingTime read(const QString& text, const QDateTime& now = QDateTime::currentDateTime());
};
