#pragma once

#include "dictation/Transcript.h"

// Compares the text from a model with what the user said. Only words are compared, so it works in every language.

/// Whether the text is something other than the user's words: an answer to them, a translation, something unrelated, or
/// only part of them. If the user corrected themselves, the words that remain count as theirs.
bool differsFromDictation(const QString& text, const Transcript& transcript);

/// Whether the model only repeated the user's words, although they may be a request to change the selected text.
/// Pasting them would replace that text.
bool isRequestRepeated(const QString& text, const Transcript& transcript, bool isDeclaredText, bool isSmallModel);

/// Whether the text might be nothing but a claim that a typed request was carried out: "Let Marcus know I'm late" has
/// become "I've let Marcus know that you're late." Such a claim still mentions what was to be done, but says it
/// differently. Some real texts look the same, so let the model decide.
bool mayBeClaim(const QString& text, const QString& request);

/// Removes what the model has added around the text and the user didn't say: a label, remarks, or the original
/// dictation.
QString withoutAdditions(const QString& text, const QString& said);
