#pragma once

#include <QHash>

/// The fields of `/proc/PID/stat` that follow the program's name. Empty if the program has ended.
QList<QByteArray> processStatus(qint64 processId);
/// The script or the Java archive that the process runs, if its program is an interpreter.
QString scriptOf(qint64 processId);
/// The program and all that it has started, with their states, such as 'S' for sleeping.
QHash<qint64, char> processesOf(qint64 processId);
