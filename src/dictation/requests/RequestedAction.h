#pragma once

#include "dictation/Transcript.h"

/// Whether the words ask Quorin to do or look up something in the user's email or calendar, or to remind them of
/// something. It doesn't matter whether Quorin is allowed to do that yet. Dictated words may also be meant for the
/// reader of a letter, or be a note to oneself, so more phrases count in a typed line. The most count if the user has
/// said that the words are a request.
bool asksForAction(const Transcript& transcript);
/// Whether such words are about email. Otherwise, they're about the calendar.
bool isAboutEmail(const QString& text);
