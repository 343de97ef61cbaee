/*
 * Words a run's elapsed time, dropping fractions of a second: 59.9 s counts as 59 seconds, and 120
 * s as two minutes.
 */
#include "codegen/GenerationStats.h"

QString GenerationStats::formattedDuration() const
{
    const int seconds = int(startTime.msecsTo(endTime.value_or(QDateTime::currentDateTimeUtc())) / 1000);
    if (seconds < 60)
        return qtTrId("codeGen.seconds", seconds);
    if (seconds % 60 == 0)
        return qtTrId("codeGen.minutes", seconds / 60);
    return qtTrId("codeGen.minutesAndSeconds").arg(seconds / 60).arg(seconds % 60);
}
