#pragma once

#include "ai/ReplyText.h"

/// Whether a model has written something else than the text it was asked for, which takes the place of the user's only
/// if they say so: it refuses, asks for a text that it has, only says that it is done, or leaves a gap. What the user's
/// own words say as well is no refusal.
bool isUnusable(const QString& text, const TextOrder& asked);
