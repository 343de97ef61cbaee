#pragma once

#include "dictation/Transcript.h"

/// Whether the words ask Quorin to do or look up something in the user's email or calendar, or to remind them of
/// something. The rules don't depend on whether Quorin is allowed to do that yet. In a letter, such words may be for
/// its reader, and notes also begin like this, so more phrases count in a typed line. The most count if the user has
/// said that the words are a request.
bool asksForAction(const Transcript& transcript);
