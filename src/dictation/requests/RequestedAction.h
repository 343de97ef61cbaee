#pragma once

#include "dictation/Transcript.h"

/// Whether the words ask Quorin to do or look up something in the user's email or calendar, or to remind them of
/// something. It doesn't matter whether Quorin is allowed to do that yet. Dictated words may also be meant for the
/// reader of a letter, or be a note to oneself, so more phrases count in a typed line. If the user has said that the
/// words are a request, even more phrases count.
bool asksForAction(const Transcript& transcript);
/// Whether a request for an action is about email. Otherwise, it's about the calendar.
bool isAboutEmail(const QString& text);
