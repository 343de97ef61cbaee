#pragma once

#include "ai/AIService.h"
#include "clipboard/ClipboardItem.h"

namespace ClipboardAISearch {
/// The first twenty candidates in the order in which the model finds them fitting. Never fails: without a usable
/// answer all candidates come back as they are.
Task<QList<ClipboardItem>> search(QString query, QList<ClipboardItem> candidates, std::shared_ptr<AIService> aiService,
                                  std::stop_token stop = {});
} // namespace ClipboardAISearch
