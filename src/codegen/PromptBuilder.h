#pragma once

#include <QStringList>

/// The prompts that serve every stack.
namespace PromptBuilder {
/// Asks for the rest of a file that was cut off.
QString buildCodeContinuationPrompt(const QString& appName, const QString& stackName, const QString& path,
                                    const QString& code);

/// Asks for the file without these errors.
QString buildErrorFixPrompt(const QString& path, const QString& text, const QStringList& errors);
} // namespace PromptBuilder
