#pragma once

#include "ai/AIService.h"

#include <memory>

/// For questions that nobody is waiting for, such as the one for a chat's title.
namespace QuietRequest {
/// How long nobody must have needed a model.
inline std::chrono::milliseconds pause = std::chrono::minutes(1);

/// Like `AIService::formatText`. But a model on the user's own computers may only answer one request at a time, so it's
/// asked after a pause. If somebody else needs it before it has answered, it's asked again later.
Task<QString> formatText(std::shared_ptr<AIService> service, QString text, FormattingContext context,
                         std::stop_token stop = {});
} // namespace QuietRequest
