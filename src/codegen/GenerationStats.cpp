#include "codegen/GenerationStats.h"

using namespace Qt::StringLiterals;

QString GenerationStats::formattedDuration() const
{
    const qint64 seconds = startTime.msecsTo(endTime.value_or(QDateTime::currentDateTimeUtc())) / 1000;
    const qint64 minutes = seconds / 60;
    if (minutes == 0)
        return seconds == 1 ? u"1 second"_s : u"%1 seconds"_s.arg(seconds);
    if (seconds % 60 != 0)
        return u"%1m %2s"_s.arg(minutes).arg(seconds % 60);
    return minutes == 1 ? u"1 minute"_s : u"%1 minutes"_s.arg(minutes);
}
