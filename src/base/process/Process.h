#pragma once

#include "base/process/ProcessCommand.h"

#include <functional>
#include <optional>

struct ProcessOptions
{
    QByteArray input = {};     ///< Written to standard input, which is then closed.
    bool mergesErrors = false; ///< Standard error is also written to `output`, in the original order.
    std::optional<std::chrono::milliseconds> limit = {};
    std::function<void(const QByteArray& line)> onLine = {}; ///< Called for every line of both streams as it arrives.
};

struct ProcessResult
{
    enum class End { exited, signaled, timedOut, stopped };

    End end = End::exited;
    int status = 0; ///< The exit status, or the signal that ended the program.
    QByteArray output;
    QByteArray errors;

    bool succeeded() const { return end == End::exited && status == 0; }
};

/// How many bytes of each output stream are kept. The rest is passed to `onLine` and dropped.
constexpr qsizetype processOutputLimit = 64 << 20;

/// Runs a program until it ends. Throws a ProcessError if it can't be started. If the time limit is reached or a stop
/// is requested, the program and everything that it started are ended within two seconds. If a program ends on its own
/// but leaves something running, such as a build daemon, that isn't ended or waited for.
Task<ProcessResult> runProcess(ProcessCommand command, ProcessOptions options = {}, std::stop_token stop = {});
