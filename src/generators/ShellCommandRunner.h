#pragma once

#include "base/process/Process.h"

/// Runs developer tools as they'd be found in the user's terminal. Quorin itself is started by the desktop, without the
/// terminal's profile and PATH.
namespace ShellCommandRunner {
/// Runs a tool with exactly these arguments. `output` has both of its streams. The status is 127 if the tool is
/// missing, and a full disk throws a FileError. By default, the limit is 15 minutes.
Task<ProcessResult> run(QStringList command, QString folder = {}, std::optional<std::chrono::milliseconds> limit = {},
                        std::stop_token stop = {});

/// Whether `run` would find this tool.
Task<bool> finds(QString tool, std::stop_token stop);

/// What the user is told when a tool has hit this limit.
QString timedOutText(std::optional<std::chrono::seconds> limit);
} // namespace ShellCommandRunner
