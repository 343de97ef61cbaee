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
    QList<int> daysOfWeek = {};                        ///< from 1 for Sunday to 7 for Saturday; empty: every day
    std::optional<RepeatInterval> repeatInterval = {}; ///< only carried along

    /// The first such moment after `now`; nothing when no date matches. A time that the start of daylight saving skips
    /// counts at the end of the gap, and one that its end repeats counts the first time.
    std::optional<QDateTime> nextFireDate(const QDateTime& now,
                                          const QTimeZone& zone = QTimeZone::systemTimeZone()) const;

    bool operator==(const TimeSchedule&) const = default;
};
