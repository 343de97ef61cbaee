#pragma once

#include "ai/AIService.h"

namespace ChatMemoryExtractor {
struct Turn
{
    bool isByUser;
    QString content; ///< what the user typed, without the contents of attached files
};

/// Asks the model what the user has recently said about themselves. Does nothing if there are fewer than two questions
/// and answers.
Task<> extract(QList<Turn> messages, std::shared_ptr<AIService> aiService);
} // namespace ChatMemoryExtractor
