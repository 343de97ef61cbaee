#pragma once

#include <QDateTime>

/// The date from which the ages of records are counted before old ones are deleted: now, or that of the newest record
/// when the clock is months ahead of it. It has probably jumped, and what is deleted doesn't come back.
inline QDateTime ageingDate(const QDateTime& newestRecord, const QDateTime& now = QDateTime::currentDateTimeUtc())
{
    return newestRecord.isValid() && newestRecord.daysTo(now) > 90 ? newestRecord : now;
}
