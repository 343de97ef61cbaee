#pragma once

#include <chrono>
#include <QtGlobal>

/// How long a program has worked so far, or would have if the processor had been free. Includes the programs that it
/// has started. This only grows while it's handling something.
std::chrono::nanoseconds workOf(qint64 processId);
