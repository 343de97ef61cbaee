#pragma once

#include "base/process/Process.h"

/// Runs developer tools as the user's own terminal would find them. The desktop starts us without the profile and the
/// folders that a terminal has.
namespace ShellCommandRunner {
/// Runs a tool with its arguments, which reach it unchanged; `output` holds both of its streams. A tool that is missing
/// ends with the status 127, and a full disk is a FileError. Without a limit of its own it gets 15 minutes.
Task<ProcessResult> run(QStringList command, QString folder = {}, std::optional<std::chrono::milliseconds> limit = {},
                        std::stop_token stop = {});

/// Whether `run` would find this tool.
Task<bool> finds(QString tool, std::stop_token stop);

/// What the user is told of a tool that was ended at this limit.
QString timedOutText(std::optional<std::chrono::seconds> limit);
} // namespace ShellCommandRunner
