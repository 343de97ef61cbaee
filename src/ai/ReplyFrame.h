#pragma once

#include "ai/ReplyText.h"

// These functions remove what models put around text. Anything that's also in the user's own words stays.

/// Removes the prompt's tags, and what the model repeated or made up between them.
QString withoutTags(const QString& text, const WritingRequest& request);
/// Removes the dictation in "as spoken → as written". Some models copy that form from the prompt's example.
QString withoutEcho(const QString& text, const WritingRequest& request);
QString withoutQuotes(const QString& text, const WritingRequest& request);
/// If there are code fences, returns only the code that was asked for.
QString withoutFence(const QString& text, const WritingRequest& request);
