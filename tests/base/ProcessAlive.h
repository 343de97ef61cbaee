#pragma once

#include "base/Files.h"

#include <QFile>

/// False also for a process that has ended and whose parent hasn't noticed yet.
inline bool isAlive(const QByteArray& processId)
{
    const QString status = QStringLiteral("/proc/%1/stat").arg(QString::fromLatin1(processId.trimmed()));
    return QFile::exists(status) && !readFile(status).contains(") Z ");
}
