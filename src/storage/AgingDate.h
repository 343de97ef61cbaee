#pragma once

#include <QDateTime>

/// The date to use as "now" when deleting old records. That's the current time, unless the newest record is months
/// older. Then the clock has probably jumped ahead, so its date is used, because deleted records don't come back.
inline QDateTime agingDate(const QDateTime& newestRecord, const QDateTime& now = QDateTime::currentDateTimeUtc())
{
    return newestRecord.isValid() && newestRecord.daysTo(now) > 90 ? newestRecord : now;
}
