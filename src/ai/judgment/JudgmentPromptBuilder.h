#pragma once

#include "config/JudgmentPath.h"

#include <QString>

namespace JudgmentPromptBuilder {
/// Asks a model to check an answer, by criteria that match the feature. With `hasPrivateNotes`, the model learns that
/// the answer may be based on notes that it isn't allowed to see.
QString prompt(JudgmentPath path, const QString& originalPrompt, const QString& primaryOutput,
               bool hasPrivateNotes = false);
} // namespace JudgmentPromptBuilder
