#pragma once

#include "dictation/Transcript.h"

// People who speak usually dictate text, and text may mention a request: "I will explain this to Anna tomorrow."

/// Whether the words ask for what the phrase says. Spoken words must begin with it. If they were typed, or the user has
/// said that they're a request, the phrase can be anywhere.
bool isOrder(const Transcript& transcript, const QString& phrase);

/// Whether they ask for that and hardly anything else: "Summarize this email," but not "Summarize the results before
/// Friday," which may be text.
bool isPlainOrder(const Transcript& transcript, const QString& phrase);

/// Whether the words were dictated in an email or messaging app.
bool isCorrespondence(const Transcript& transcript);

/// Whether such words are for the reader. They are if they address the reader, mention "us" or "me," or have more than
/// one sentence.
bool isForSomeone(const Transcript& transcript);
