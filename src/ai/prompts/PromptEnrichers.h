#pragma once

#include "ai/models/OwnMachines.h"
#include "ai/prompts/FormattingContext.h"
#include "base/Task.h"

#include <functional>

/// What Quorin knows beside the request. Each back-end names the blocks that its prompts may carry.
enum class ContextBlock { knowledge, memory, screen };

struct PromptRequest
{
    QString userText; ///< as it was before any instruction was put around it
    FormattingContext context;
    AIProvider provider; ///< the one that will really read the prompt
    QString model;

    QStringList subjects() const { return context.subjects.isEmpty() ? QStringList{userText} : context.subjects; }
    bool staysHere() const { return OwnMachines::read(provider, model); }
};

/// Puts its block before a text, or returns the text as it was.
struct PromptEnricher
{
    ContextBlock block;
    std::function<Task<QString>(QString text, PromptRequest request, std::stop_token stop)> prepend;
};

namespace PromptEnrichers {
/// Knowledge, memory and screen live in areas above this one: `app` hands their enrichers down once.
void set(QList<PromptEnricher> enrichers);

/// The blocks that are not empty, joined as a prefix for the prompt: screen, memory, knowledge, and what the model is
/// told about them. A block that fails is left out, and so is one that would carry a secret off this machine.
Task<QString> background(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop = {});
} // namespace PromptEnrichers
