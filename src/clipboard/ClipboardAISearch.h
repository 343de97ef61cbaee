#pragma once

#include "ai/AIService.h"
#include "clipboard/ClipboardItem.h"

namespace ClipboardAISearch {
/// Returns the first twenty candidates, with the ones that the model finds most relevant first. Never fails: if there's
/// no usable answer, it returns all candidates unchanged.
Task<QList<ClipboardItem>> search(QString query, QList<ClipboardItem> candidates, std::shared_ptr<AIService> aiService,
                                  std::stop_token stop = {});
} // namespace ClipboardAISearch
