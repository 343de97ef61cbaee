#pragma once

#include "ai/prompts/TextFormat.h"

#include <chrono>

/// How long a back-end waits for a model.
struct AnswerTime
{
    std::chrono::milliseconds longTasks = std::chrono::seconds(300);
    std::chrono::milliseconds others = std::chrono::seconds(120);
    /// Before its first word a model reads the whole prompt. That takes so long where it has no graphics card.
    std::chrono::milliseconds readingOfACharacter = std::chrono::milliseconds(20);

    std::chrono::milliseconds of(const TextFormat& format) const { return format.isLongTask() ? longTasks : others; }
    /// On somebody's own machine.
    std::chrono::milliseconds of(const TextFormat& format, const QString& prompt) const
    {
        return of(format) + prompt.size() * readingOfACharacter;
    }
};
