#pragma once

#include "codegen/Stack.h"

/// The prompts that serve every stack which has none of its own.
namespace PromptBuilder {
/// Asks for the rest of a file that was cut off.
QString buildCodeContinuationPrompt(const Stack& stack, const CodeGenerationRequest& request, const QString& path,
                                    const QString& code);

/// Asks for the file without these errors, one a line.
QString buildErrorFixPrompt(const Stack& stack, const CodeGenerationRequest& request, const QString& path,
                            const QString& text, const QString& errors);
} // namespace PromptBuilder
