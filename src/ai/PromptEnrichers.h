#pragma once

#include "base/Task.h"
#include "config/AIProvider.h"
#include "config/FormattingContext.h"

#include <functional>

/// What Quorin knows beside the request. Each back-end names the blocks that its prompts may carry.
enum class ContextBlock { knowledge, memory, screen };

struct PromptRequest
{
    QString userText; ///< as it was before any instruction was put around it; searches go by this
    FormattingContext context;
    AIProvider provider; ///< the one that will really read the prompt
    QString model;
};

/// Puts its block before a prompt, or returns the prompt as it was; never fails a request.
struct PromptEnricher
{
    ContextBlock block;
    std::function<Task<QString>(QString prompt, PromptRequest request)> prepend;
};

namespace PromptEnrichers {
/// Knowledge, memory and screen live in areas above this one: `app` hands their enrichers down once.
void set(QList<PromptEnricher> enrichers);

/// The prompt with those of the blocks that have something to say: the screen first, then memory, then knowledge.
Task<QString> enrich(QString prompt, PromptRequest request, QList<ContextBlock> blocks);
} // namespace PromptEnrichers
