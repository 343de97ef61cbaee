/*
 * Wraps the user's text in its instruction, then has the enrichers add their blocks.
 */
#include "ai/Prompt.h"

#include "ai/Instruction.h"

Task<QString> finishedPrompt(PromptRequest request, QList<ContextBlock> blocks)
{
    const QString prompt = instructionFor(request.userText, request.context);
    co_return co_await PromptEnrichers::enrich(prompt, std::move(request), std::move(blocks));
}
