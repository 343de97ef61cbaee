#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"
#include "dictation/UnpastedTexts.h"

// These check whether text can still be pasted where the user wanted it.

/// Whether the user has switched to other work since their request, and should stay there.
bool isElsewhere(const std::optional<Application>& front, const Application& target, const Attention& asked);

/// Whether the user has moved the caret elsewhere in the same window since their request, or has switched to another
/// tab or file. The window's title shows that, but only words like "letter2" count, because pages change numbers and
/// dots on their own. Some also show other words for a moment.
Task<bool> hasUserMoved(Transcript transcript, std::stop_token stop);

/// What prevents the text from being pasted, if anything. The selection that it should replace must still be there. If
/// the user has selected something else since their request, that stays, and the caret is moved after it.
Task<std::optional<Obstacle>> obstacleTo(Transcript transcript, std::stop_token stop);

/// Whether the selected text is still there after pasting, because some programs read the clipboard even where nothing
/// can be changed. This activates the window for a moment, even if the user is working in another one. It doesn't check
/// terminals and code editors, because it wouldn't learn anything new there.
Task<bool> isStillSelected(Transcript transcript);
