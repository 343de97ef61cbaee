#pragma once

#include "config/JudgmentPath.h"

#include <QString>

namespace JudgmentPromptBuilder {
/// Asks a model to check an answer, by criteria that fit the feature it was given for.
QString prompt(JudgmentPath path, const QString& originalPrompt, const QString& primaryOutput);
} // namespace JudgmentPromptBuilder
