#pragma once

#include <QDateTime>

/// How databases and encrypted records store a date: in seconds since 2001-01-01 00:00 UTC, including fractions.
namespace ReferenceDate {
double seconds(const QDateTime& date);

/// Returns a UTC date with milliseconds. Invalid if the number can't be a date.
QDateTime date(double seconds);
} // namespace ReferenceDate
