#pragma once

#include "config/JudgmentPath.h"

#include <QString>

namespace JudgmentPromptBuilder {
/// Asks a model to check an answer, by criteria that fit the feature it was given for. With `hasPrivateNotes` it learns
/// that the answer may rest on notes of the user that it may not see.
QString prompt(JudgmentPath path, const QString& originalPrompt, const QString& primaryOutput,
               bool hasPrivateNotes = false);
} // namespace JudgmentPromptBuilder
