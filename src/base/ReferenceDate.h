#pragma once

#include <QDateTime>

/// How databases and sealed records keep a date: seconds since 2001-01-01 00:00 UTC, with their fraction.
namespace ReferenceDate {
double seconds(const QDateTime& date);

/// In UTC, to the millisecond; invalid when the number can't be a date.
QDateTime date(double seconds);
} // namespace ReferenceDate
