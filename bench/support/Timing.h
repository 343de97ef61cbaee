#pragma once

#include <algorithm>
#include <chrono>
#include <ctime>
#include <functional>
#include <vector>

using Clock = std::chrono::steady_clock;

inline double milliseconds(Clock::duration duration)
{
    return std::chrono::duration<double, std::milli>(duration).count();
}

/// How long the work takes, by the clock.
inline double seconds(const std::function<void()>& work)
{
    const auto start = Clock::now();
    work();
    return milliseconds(Clock::now() - start) / 1000;
}

enum class Threads { all = CLOCK_PROCESS_CPUTIME_ID, thisOne = CLOCK_THREAD_CPUTIME_ID };

/// The processor time used so far. Other programs distort it less than time by the clock.
inline double processorMilliseconds(Threads threads)
{
    timespec time{};
    clock_gettime(clockid_t(threads), &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// The processor time that the work takes.
inline double processorMilliseconds(Threads threads, const std::function<void()>& work)
{
    const double before = processorMilliseconds(threads);
    work();
    return processorMilliseconds(threads) - before;
}

inline double median(std::vector<double> values)
{
    std::ranges::sort(values);
    return values[values.size() / 2];
}
