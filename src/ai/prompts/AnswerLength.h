#pragma once

#include "ai/prompts/FormattingContext.h"

/// How many tokens answers need. Small models sometimes repeat themselves endlessly, and only a limit stops them. The
/// limit shouldn't be larger than necessary, though, because it takes up memory.
namespace AnswerLength {
/// An upper estimate: except in long runs of digits, a token has at least two bytes.
int tokensIn(const QString& text);

/// For text that is finished, translated, or rewritten.
int forRewrittenText(const QString& text);

/// For an explanation or an answer in the chat: about 4,500 words. Together with a question of ordinary length, that
/// fits into a context of 8,192 tokens.
inline constexpr int longText = 6144;

/// The limit for the answer to this text, unless the context sets one.
int of(const QString& text, const FormattingContext& context);
} // namespace AnswerLength
