#pragma once

#include <chrono>
#include <optional>
#include <QtGlobal>

/// How long a program has worked so far, or would have if the processor had been free. Includes the programs that it
/// has started. This only grows while it's handling something.
std::chrono::nanoseconds workOf(qint64 processId);

/// Whether a program, or one that it has started, can't work at the moment: it waits for a disk or the network, or has
/// been stopped. It then doesn't read its messages, such as pressed keys. Nothing if the kernel doesn't say.
std::optional<bool> isHeldUp(qint64 processId);
