#pragma once

#include "ai/ReplyText.h"

// What models put around a text. What the user's own words hold as well stays.

/// Without the prompt's tags, and what the model has repeated or made up between them.
QString withoutTags(const QString& text, const TextOrder& asked);
/// Without the dictation in front, as in "as spoken → as written", the prompt's example.
QString withoutEcho(const QString& text, const TextOrder& asked);
QString withoutQuotes(const QString& text, const TextOrder& asked);
/// Of code in fences, what the order was about.
QString withoutFence(const QString& text, const TextOrder& asked);
