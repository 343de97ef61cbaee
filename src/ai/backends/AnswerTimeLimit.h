#pragma once

#include "ai/prompts/TextFormat.h"

#include <chrono>

/// How long a backend waits for a model.
struct AnswerTimeLimit
{
    std::chrono::milliseconds longTasks = std::chrono::seconds(300);
    std::chrono::milliseconds otherTasks = std::chrono::seconds(120);
    /// The model reads the whole prompt before it writes the first word. Without a graphics card, reading each
    /// character takes this long.
    std::chrono::milliseconds perCharacter = std::chrono::milliseconds(20);

    std::chrono::milliseconds of(const TextFormat& format) const
    {
        return format.isLongTask() ? longTasks : otherTasks;
    }
    /// The limit for a model on the user's own computer.
    std::chrono::milliseconds of(const TextFormat& format, const QString& prompt) const
    {
        return of(format) + prompt.size() * perCharacter;
    }
};
