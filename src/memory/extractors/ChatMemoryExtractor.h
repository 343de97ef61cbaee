#pragma once

#include "ai/AIService.h"

namespace ChatMemoryExtractor {
struct Turn
{
    bool isUsers;
    QString content; ///< as it was typed, without the contents of attached files
};

/// Asks the model what the user has said about themselves in the last turns. A conversation with fewer than two
/// questions and answers isn't worth a request.
Task<> extract(QList<Turn> messages, std::shared_ptr<AIService> aiService);
} // namespace ChatMemoryExtractor
