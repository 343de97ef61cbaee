#pragma once

#include "base/Files.h"

#include <QFile>

/// Returns false if the process has ended, even if its parent hasn't noticed yet, or if the ID is empty.
inline bool isAlive(const QByteArray& processId)
{
    if (processId.isEmpty())
        return false;
    // Read the file only once, because the process could disappear between two reads.
    QFile file(QStringLiteral("/proc/%1/stat").arg(QString::fromLatin1(processId.trimmed())));
    const QByteArray status = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    return !status.isEmpty() && !status.contains(") Z ");
}
