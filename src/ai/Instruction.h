#pragma once

#include "config/FormattingContext.h"

/// The text in the instruction that turns it into what its place wants: a mail, a command line, a translation. The
/// wordings are the files of resources/ai/prompts. A `rawPrompt` is returned as it is.
QString instructionFor(const QString& text, const FormattingContext& context);
