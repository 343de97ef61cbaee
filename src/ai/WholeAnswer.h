#pragma once

#include "ai/AIService.h"

/// `formatText` for an answer that takes the place of the user's own words, where its first half would lose the rest:
/// one that the output limit has cut off is an AIServiceError.
Task<QString> wholeAnswer(std::shared_ptr<AIService> service, QString text, FormattingContext context,
                          std::stop_token stop);
