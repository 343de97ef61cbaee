/*
 * Runs a program to its end inside one coroutine and collects what it prints. The signal handlers
 * fill `result` while the coroutine is suspended, and the main loop wakes up for a state change, a
 * stop request or the time limit. If the program is still running after that loop, its process
 * group is ended before the result is returned.
 */
#include "base/process/Process.h"

#include "base/process/ProcessLines.h"

#include <QDeadlineTimer>

Task<ProcessResult> runProcess(ProcessCommand command, ProcessOptions options, std::stop_token stop)
{
    using End = ProcessResult::End;
    ProcessResult result;
    if (stop.stop_requested()) {
        result.end = End::stopped;
        co_return result;
    }

    QProcess process;
    process.setProcessChannelMode(options.mergesErrors ? QProcess::MergedChannels : QProcess::SeparateChannels);
    ProcessLines outputLines(options.onLine);
    ProcessLines errorLines(options.onLine);
    // Only the kept copy is limited. With 60 MiB kept, a piece of 10 MiB adds 4 MiB, but all of it
    // goes to `lines`.
    const auto keep = [&](const QByteArray& piece, QByteArray& kept, ProcessLines& lines) {
        kept += piece.first(std::min(piece.size(), processOutputLimit - kept.size()));
        if (options.onLine)
            lines.add(piece);
    };
    QObject::connect(&process, &QProcess::readyReadStandardOutput, &process,
                     [&] { keep(process.readAllStandardOutput(), result.output, outputLines); });
    QObject::connect(&process, &QProcess::readyReadStandardError, &process,
                     [&] { keep(process.readAllStandardError(), result.errors, errorLines); });

    const QDeadlineTimer limit =
        options.limit ? QDeadlineTimer(*options.limit) : QDeadlineTimer(QDeadlineTimer::Forever);
    co_await startInOwnGroup(&process, command);
    if (process.state() == QProcess::Running) {
        process.write(options.input);
        process.closeWriteChannel();
    }
    while (process.state() == QProcess::Running && !stop.stop_requested() && !limit.hasExpired()) {
        // Rounding down would turn the last fraction of a millisecond into waits of zero length.
        // Without a limit, the loop just wakes up at least every 24 hours.
        const auto remainingTime = std::chrono::ceil<std::chrono::milliseconds>(limit.remainingTimeAsDuration());
        co_await happened(&process, &QProcess::stateChanged, std::min<std::chrono::milliseconds>(remainingTime, 24h),
                          stop);
    }
    if (process.state() == QProcess::Running)
        result.end = stop.stop_requested() ? End::stopped : End::timedOut;
    while (process.state() == QProcess::Running) {
        co_await endProcessGroup(process.processId(), 2s);
        co_await sleepFor(1ms);
    }

    outputLines.end();
    errorLines.end();
    result.status = process.exitCode();
    // A program that was ended above may also count as crashed, but must stay `timedOut` or
    // `stopped`.
    if (result.end == End::exited && process.exitStatus() == QProcess::CrashExit)
        result.end = End::signaled;
    co_return result;
}
