#pragma once

#include "dictation/Transcript.h"

// Most of what people say is text, and text can sound like a request: "I will explain this to Anna tomorrow."

/// Whether the user is asking for what the phrase says. A dictation has to start with the phrase. If the words were
/// typed, or the user has said that they're a request, the phrase can be anywhere.
bool asksFor(const Transcript& transcript, const QString& phrase);

/// Like `asksFor`, but only if the user says little more than the phrase: "Summarize this email," but not "Summarize
/// the results before Friday," which may be text to be typed.
bool asksOnlyFor(const Transcript& transcript, const QString& phrase);

/// Whether the words are for a reader, because they were dictated in an email or messaging app, begin with a
/// greeting, or go on with a text that was dictated before. False if they address Quorin, or were said in one of its
/// windows.
bool isCorrespondence(const Transcript& transcript);
