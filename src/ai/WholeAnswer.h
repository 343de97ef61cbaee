#pragma once

#include "ai/AIService.h"

/// `formatText` for an answer that replaces the user's own words or becomes a file, where nobody would see that its end
/// is missing: one that the output limit has cut off is an AIServiceError.
Task<QString> wholeAnswer(std::shared_ptr<AIService> service, QString text, FormattingContext context,
                          std::stop_token stop);
