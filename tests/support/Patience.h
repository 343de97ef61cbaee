#pragma once

#include <chrono>

/// How long a test waits for what must come. Only a failing test waits it out, so it has room for the slowest step on a
/// machine with ten times more work than processors: the speech engine, loading under the sanitizers.
inline constexpr std::chrono::milliseconds patience = std::chrono::minutes(3);
