#pragma once

#include "ai/models/OwnComputers.h"
#include "ai/prompts/FormattingContext.h"
#include "base/Task.h"

#include <functional>

/// What Quorin knows beyond the request. Each backend names the blocks that its prompts may include.
enum class ContextBlock { knowledge, memory, screen };

struct PromptRequest
{
    QString userText; ///< the text before any instruction was put around it
    FormattingContext context;
    AIProvider provider; ///< the provider that will actually read the prompt
    QString model;

    QStringList subjects() const { return context.subjects.isEmpty() ? QStringList{userText} : context.subjects; }
    bool staysLocal() const { return OwnComputers::isOwnModel(provider, model); }
};

struct PromptText
{
    QString text;
    bool lacksKnowledge = false; ///< the user's files might have helped, but couldn't be searched
};

/// Adds its block before the text, or returns the text unchanged. An error means that nobody knows what the block would
/// have contained.
struct PromptEnricher
{
    ContextBlock block;
    std::function<Task<QString>(QString text, PromptRequest request, std::stop_token stop)> prepend;
};

namespace PromptEnrichers {
/// Called once by `app`, because knowledge, memory, and screen are areas above this one.
void set(QList<PromptEnricher> enrichers);

/// Joins the blocks into a prefix for the prompt, in this order: screen, memory, knowledge, and a note that explains
/// them to the model. Leaves out blocks that are empty or fail, and blocks with a secret if the prompt leaves this
/// computer.
Task<PromptText> background(PromptRequest request, QList<ContextBlock> blocks, std::stop_token stop = {});
} // namespace PromptEnrichers
