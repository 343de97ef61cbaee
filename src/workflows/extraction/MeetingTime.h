#pragma once

#include <QDateTime>

/// When a meeting begins, as far as a text tells.
struct MeetingTime
{
    QDateTime start = {};       ///< invalid without a day; at nine without an hour
    bool isCertain = false;     ///< day and hour are named and to come, and no time zone may be another than ours
    bool isInOtherZone = false; ///< such a zone is named; the start has its hour, unconverted

    /// The words of a mail that tell the time: an ISO time, else the first spelled-out date with an hour, else the
    /// first. Mails that it quotes tell none.
    static QString find(const QString& mail);

    /// Reads such words. Without a zone the time is local, and without a year the day is the next such one.
    static MeetingTime read(const QString& words, const QDateTime& now = QDateTime::currentDateTime());
};
