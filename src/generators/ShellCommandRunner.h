#pragma once

#include "base/process/Process.h"

/// Runs developer tools with the profile and PATH of the user's terminal, which Quorin itself doesn't have, because the
/// desktop starts it.
namespace ShellCommandRunner {
/// Runs a tool with exactly these arguments. `output` combines the tool's stdout and stderr. The status is 127 if the
/// tool is missing, and a full disk throws a FileError. By default, the limit is 15 minutes.
Task<ProcessResult> run(QStringList command, QString folder = {}, std::optional<std::chrono::milliseconds> limit = {},
                        std::stop_token stop = {});

/// Whether `run` would find this tool.
Task<bool> finds(QString tool, std::stop_token stop);

/// What the user is told when a tool has hit this limit.
QString timedOutText(std::optional<std::chrono::seconds> limit);
} // namespace ShellCommandRunner
