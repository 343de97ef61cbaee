#pragma once

#include "base/Files.h"

#include <QFile>

/// False also for a process that has ended and whose parent hasn't noticed yet, and for one that never told its number.
inline bool isAlive(const QByteArray& processId)
{
    if (processId.isEmpty())
        return false;
    const QString status = QStringLiteral("/proc/%1/stat").arg(QString::fromLatin1(processId.trimmed()));
    return QFile::exists(status) && !readFile(status).contains(") Z ");
}
