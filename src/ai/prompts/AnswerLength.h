#pragma once

#include "ai/prompts/FormattingContext.h"

/// How many tokens answers need. Small models now and then repeat themselves without end: only a limit stops them, and
/// it takes memory beside the model.
namespace AnswerLength {
/// An upper estimate: except in long runs of digits, a token has at least two bytes.
int tokensIn(const QString& text);

/// Of a text that is finished, translated or rewritten.
int ofChanged(const QString& text);

/// Of an explanation or an answer in the chat: some 4,500 words. Together with a question of ordinary length they fit
/// into a context of 8,192 tokens.
inline constexpr int longText = 6144;

/// Of the answer to a request.
int of(const QString& text, const FormattingContext& context);
} // namespace AnswerLength
