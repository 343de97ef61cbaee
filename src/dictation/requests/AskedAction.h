#pragma once

#include "dictation/Transcript.h"

/// Whether the words ask Quorin to do or look up something in the user's mail or calendar, or to remind them. The same
/// rules hold whether it may do that yet or not. Somebody who writes a letter says such things to its reader, and notes
/// begin like this, too, so more counts in a typed line, and most once the user has said that the words are a request.
bool asksForAction(const Transcript& transcript);
