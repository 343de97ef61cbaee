#pragma once

#include <chrono>

/// How long a test waits for something that has to happen. Only a failing test waits this long, so there's time for the
/// slowest step on a very busy computer: loading the speech engine with sanitizers.
inline constexpr std::chrono::milliseconds patience = std::chrono::minutes(3);
