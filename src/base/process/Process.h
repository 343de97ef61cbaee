#pragma once

#include "base/process/ProcessCommand.h"

#include <functional>
#include <optional>

struct ProcessOptions
{
    QByteArray input = {};    ///< Its standard input, which then ends.
    bool joinsErrors = false; ///< Standard error goes into `output`, in the order written.
    std::optional<std::chrono::milliseconds> limit = {};
    std::function<void(const QByteArray& line)> onLine = {}; ///< Called for every line of both streams as it comes.
};

struct ProcessResult
{
    enum class End { exited, signalled, timedOut, stopped };

    End end = End::exited;
    int status = 0; ///< The exit status, or the signal that ended the program.
    QByteArray output;
    QByteArray errors;

    bool succeeded() const { return end == End::exited && status == 0; }
};

/// This many bytes of each output stream are kept; the rest is read, handed to `onLine` and dropped.
constexpr qsizetype processOutputLimit = 64 << 20;

/// Runs a program to its end; throws a ProcessError when it can't be started. At the time limit or a stop it is ended
/// with all that it started, within two seconds. What a program leaves running when it ends by itself, such as a build
/// daemon, is left alone and not waited for.
Task<ProcessResult> runProcess(ProcessCommand command, ProcessOptions options = {}, std::stop_token stop = {});
