#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

#include <functional>

/// One of the features that a transcript can be for. `handle` may give it back by throwing a `MissingInputError`.
struct Route
{
    std::function<bool(const Transcript&)> matches;
    /// True when the overlay is to say that it is done; other answers have a window. What goes on there ends with the
    /// stop, too: it also comes when the user says later that the words were no request.
    std::function<Task<bool>(Transcript, std::stop_token)> handle;
};
