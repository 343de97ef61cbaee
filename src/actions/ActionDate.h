#pragma once

#include <optional>
#include <QDateTime>

/// Reads a date of a request: ISO 8601 with seconds, such as "2025-01-15T15:00:00". Without a zone it is local time.
std::optional<QDateTime> parseDate(const QString& text);

/// The local date and time as the user writes them: "Tuesday, December 29, 2026, 10:00 AM".
QString shownDate(const QDateTime& date);
QString shownDay(QDate day);
