#pragma once

#include "ai/prompts/FormattingContext.h"

/// Whether the finished text keeps the words of the dictation: it's prose, has no particular style, and isn't a request
/// to write something.
bool keepsDictatedWords(const QString& dictation, const FormattingContext& context);

/// Wraps the text in the instruction for its format, such as an email, a command line, or a translation. The
/// instructions are in resources/ai/prompts. They begin with the parts that never change, because a local model doesn't
/// have to reread a beginning that it has cached. The background comes right before the text. A `rawPrompt` is returned
/// unchanged.
QString instructionFor(const QString& text, const FormattingContext& context, const QString& background = {});

/// The part of the instruction that's the same for every text. Empty for a `rawPrompt`.
QString beginningOfInstruction(const FormattingContext& context);
