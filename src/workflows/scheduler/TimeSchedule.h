#pragma once

#include <optional>
#include <QDateTime>
#include <QList>
#include <QTimeZone>

enum class RepeatInterval { daily, weekly, custom };

/// A time of day on certain weekdays.
struct TimeSchedule
{
    int hour = 0;
    int minute = 0;
    QList<int> daysOfWeek = {};                        ///< from 1 for Sunday to 7 for Saturday; empty means every day
    std::optional<RepeatInterval> repeatInterval = {}; ///< only stored, not used

    /// Returns the first matching time after `now`, or nothing if no day matches. If the time is skipped when daylight
    /// saving time begins, returns the end of the gap. If it occurs twice when daylight saving time ends, returns the
    /// first one.
    std::optional<QDateTime> nextFireDate(const QDateTime& now,
                                          const QTimeZone& zone = QTimeZone::systemTimeZone()) const;

    bool operator==(const TimeSchedule&) const = default;
};
