#pragma once

#include "ai/ReplyText.h"

/// Whether a model wrote something other than the text it was asked for. Such a reply only replaces the user's text if
/// they agree to it. The model may refuse, ask for text that it already has, only say that it's done, or leave
/// something out. It doesn't count as a refusal if the user's own words say the same.
bool isUnusable(const QString& text, const WritingRequest& request);
