#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"
#include "dictation/UnpastedTexts.h"

// Whether a text still finds the place for which it was ordered.

/// Whether somebody who has turned to other work since they asked is to go on there.
bool isElsewhere(const std::optional<Application>& front, const Application& target, const Attention& asked);

/// Whether the user has put the caret elsewhere in the same window since they asked, or has turned to another tab or
/// file there. That the window's title tells, of which only words count, such as "letter2": pages put numbers and dots
/// there by themselves. Some also blink for a while with other words.
Task<bool> isPlaceLeft(Transcript transcript, std::stop_token stop);

/// All that keeps a text from there. It has to find the selection that it is to change. One that the user has made
/// since they asked stays: the caret is then put behind it.
Task<std::optional<Obstacle>> obstacleTo(Transcript transcript, std::stop_token stop);

/// Whether a pasted text hasn't replaced the selection: some programs fetch it even where nobody can write. That takes
/// a look at the window, also while the user works in another one. Terminals and code editors aren't read by keys, and
/// wouldn't tell anything new.
Task<bool> isStillSelected(Transcript transcript);
