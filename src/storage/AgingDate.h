#pragma once

#include <QDateTime>

/// The date to use as "now" when deleting old records: the current time, unless the newest record is months older. In
/// that case, the clock has probably jumped ahead, so the newest record's date is used, because deleted records can't
/// be restored.
inline QDateTime agingDate(const QDateTime& newestRecord)
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    return newestRecord.isValid() && newestRecord.daysTo(now) > 90 ? newestRecord : now;
}
