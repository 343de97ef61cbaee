#pragma once

#include "dictation/Transcript.h"

// How the text that a model has written holds against what the user said. Only words are compared, so that it works in
// every language.

/// Whether it is something else than their words: an answer to them, a translation, another text, or a part of theirs.
/// What is left of words that the user took back is theirs.
bool isSomethingElse(const QString& text, const Transcript& transcript);

/// Whether the words only come back, though they may order something to be done with the selection, whose place they
/// would take.
bool isOrderGivenBack(const QString& text, const Transcript& transcript, bool isCalledText, bool isSmallModel);

/// The text without what stands around it and the user hasn't said: a label, remarks, the dictation itself.
QString withoutAdditions(const QString& text, const QString& said);
