#pragma once

#include <QList>

/// The fields of `/proc/PID/stat` that follow the program's name. Empty if the program has ended.
QList<QByteArray> processStatus(qint64 processId);
/// The script or the Java archive that the process runs, if its program is an interpreter.
QString scriptOf(qint64 processId);
/// The program and all that it has started.
QList<qint64> processesOf(qint64 processId);
