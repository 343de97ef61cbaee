#pragma once

#include "dictation/Transcript.h"

// Who speaks mostly dictates a text, and a text may mention an order: "I will explain this to Anna tomorrow."

/// Whether the words order what the phrase says. Spoken ones begin with it; a typed line, or one of which the user has
/// said that it is a request, may hold it anywhere.
bool isOrder(const Transcript& transcript, const QString& phrase);

/// Whether they order hardly more than that: "Summarize this email", but not "Summarize the results before Friday",
/// which may be a text.
bool isPlainOrder(const Transcript& transcript, const QString& phrase);

/// Whether the words were spoken into a mail program or messenger.
bool isCorrespondence(const Transcript& transcript);

/// Whether such words are for the person there: they speak to them or of us, or are more than one sentence.
bool isForSomeone(const Transcript& transcript);
