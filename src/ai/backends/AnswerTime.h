#pragma once

#include "ai/prompts/TextFormat.h"

#include <chrono>

/// How long a back-end waits for a model.
struct AnswerTime
{
    std::chrono::milliseconds longTasks = std::chrono::seconds(300);
    std::chrono::milliseconds others = std::chrono::seconds(120);

    std::chrono::milliseconds of(const TextFormat& format) const { return format.isLongTask() ? longTasks : others; }
};
