#pragma once

#include "base/Task.h"
#include "support/Patience.h"

#include <optional>
#include <QDeadlineTimer>
#include <QEventLoop>

/// Runs the event loop until the task ends. Then returns its value or throws its error.
template <typename T> T await(Task<T> task)
{
    std::conditional_t<std::is_void_v<T>, bool, std::optional<T>> value{};
    std::exception_ptr error;
    QEventLoop loop;
    bool ended = false;
    auto finish = [](Task<T> task, auto& value, auto& error, auto& loop, auto& ended) -> Task<> {
        try {
            if constexpr (std::is_void_v<T>)
                co_await std::move(task);
            else
                value = co_await std::move(task);
        } catch (...) {
            error = std::current_exception();
        }
        ended = true;
        loop.quit();
    };
    const Task<> watcher = finish(std::move(task), value, error, loop, ended);
    if (!ended)
        loop.exec();
    if (error)
        std::rethrow_exception(error);
    if constexpr (!std::is_void_v<T>)
        return std::move(*value);
}

/// Handles everything that is due now.
inline void turnEventLoop()
{
    await(sleepFor(1ms));
}

/// Runs the event loop until the condition is true. Returns false if it isn't after `patience`.
[[nodiscard]] bool waitUntil(auto condition)
{
    const QDeadlineTimer limit(patience);
    while (!condition()) {
        if (limit.hasExpired())
            return false;
        turnEventLoop();
    }
    return true;
}

/// Runs the event loop for this time to check that something never happens: the condition must always be true.
[[nodiscard]] bool staysSo(auto condition, std::chrono::milliseconds time)
{
    const QDeadlineTimer end(time);
    for (bool isOver = false; !isOver; turnEventLoop()) {
        if (!condition())
            return false;
        // Even if this process was delayed, one more turn handles all timers that were due by then.
        isOver = end.hasExpired();
    }
    return condition();
}
