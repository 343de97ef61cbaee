#pragma once

#include <optional>
#include <QDateTime>

/// Reads a time as models write it: "2025-01-15T15:00", with or without seconds and a zone. Without a zone it is local
/// time, and a day alone its midnight.
std::optional<QDateTime> parseDate(const QString& text);
/// Whether the text names no more than a day: "2025-01-15".
bool isDay(const QString& text);

/// The local date and time as the user writes them: "Tuesday, December 29, 2026, 10:00 AM".
QString shownDate(const QDateTime& date);
QString shownDay(QDate day);
