#pragma once

#include "ai/prompts/FormattingContext.h"

/// Whether the finished text is to have the words of the dictation: it is prose, in no particular style, and orders
/// nothing.
bool keepsOwnWords(const QString& dictation, const FormattingContext& context);

/// Wraps the text in the instruction for its format: a mail, a command line, a translation. The
/// wordings are the files of resources/ai/prompts. They begin with what doesn't change, since a local model reads a
/// beginning that it knows from its cache; the background stands directly before the text. A `rawPrompt` is returned as
/// it is.
QString instructionFor(const QString& text, const FormattingContext& context, const QString& background = {});
