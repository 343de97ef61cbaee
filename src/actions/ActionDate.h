#pragma once

#include <optional>
#include <QDateTime>

/// Reads a time in the format that models use: "2025-01-15T15:00", with or without seconds and a time zone. Without a
/// time zone, it's local time. A date alone means midnight.
std::optional<QDateTime> parseDate(const QString& text);
/// Whether the text is only a date: "2025-01-15".
bool isDateOnly(const QString& text);
/// Corrects the end of an event if only its date is wrong: "from 22:00 to 2:00" ends on the next day, but small models
/// write the date of the start.
QDateTime endAfter(const QDateTime& start, const QDateTime& end);

/// The local date and time in the user's format: "Tuesday, December 29, 2026, 10:00 AM".
QString displayDate(const QDateTime& date);
QString displayDay(QDate day);
