#pragma once

#include "platform/linux/calendar/IcsTime.h"

/// Calculates the dates of an RRULE, which may be strange or malicious.
namespace IcsRule {
/// The limit for all rules in a file together. Each step takes about 5 µs.
constexpr int maxSteps = 500'000;

/// The dates between two wall times, up to `limit`. `steps` is the number of steps left for the file, of which this
/// rule may use a tenth.
QList<IcsTime> dates(const QByteArray& rule, IcsTime first, qint64 from, qint64 to, const IcsZones& zones,
                     qsizetype limit, int& steps);
} // namespace IcsRule
