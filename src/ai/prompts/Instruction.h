#pragma once

#include "config/FormattingContext.h"

/// Wraps the text in the instruction for its format: a mail, a command line, a translation. The
/// wordings are the files of resources/ai/prompts. A `rawPrompt` is returned as it is.
QString instructionFor(const QString& text, const FormattingContext& context);
