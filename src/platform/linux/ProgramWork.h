#pragma once

#include <chrono>
#include <optional>
#include <QHash>

/// The fields of `/proc/PID/stat` that follow the program's name. Empty if the program has ended.
QList<QByteArray> processStatus(qint64 processId);
/// The script or the Java archive that the process runs, if its program is an interpreter.
QString scriptOf(qint64 processId);
/// The program and all that it has started, with their states, such as 'S' for sleeping.
QHash<qint64, char> processesOf(qint64 processId);

/// How long a program has worked so far, or would have if the processor had been free. Includes the programs that it
/// has started. This only grows while it's handling something.
std::chrono::nanoseconds workOf(qint64 processId);

/// Whether a program, or one that it has started, can't work at the moment: it waits for a disk or the network, or has
/// been stopped. It then doesn't read its messages, such as pressed keys. Nothing if the kernel doesn't say.
std::optional<bool> isHeldUp(qint64 processId);
