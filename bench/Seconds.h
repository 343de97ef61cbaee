/*
 * Times a piece of work on the steady clock, which changes to the system time don't affect.
 */
#pragma once

#include <chrono>
#include <functional>

/// How long the work takes.
inline double seconds(const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}
