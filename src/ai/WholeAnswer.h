#pragma once

#include "ai/AIService.h"

/// `formatText` for an answer that replaces the user's own words or becomes a file, where nobody would see that its end
/// is missing: one that the output limit has cut off is an AIServiceError.
Task<QString> wholeAnswer(std::shared_ptr<AIService> service, QString text, FormattingContext context,
                          std::stop_token stop);

/// The reply for a window in which the user reads it, without its reasoning. The first line tells that the output limit
/// has cut it off: at the end it could be taken for a part of open code.
QString readableAnswer(const AIReply& reply);
