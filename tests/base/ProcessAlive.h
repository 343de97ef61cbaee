#pragma once

#include "base/Files.h"

#include <QFile>

/// False also for a process that has ended and whose parent hasn't noticed yet, and for one that never told its number.
inline bool isAlive(const QByteArray& processId)
{
    if (processId.isEmpty())
        return false;
    // One look: the process can vanish between two.
    QFile file(QStringLiteral("/proc/%1/stat").arg(QString::fromLatin1(processId.trimmed())));
    const QByteArray status = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    return !status.isEmpty() && !status.contains(") Z ");
}
