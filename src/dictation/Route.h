#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

#include <functional>

/// One of the features that can answer a transcript. `handle` can refuse by throwing a `MissingInputError`.
struct Route
{
    std::function<bool(const Transcript&)> matches;
    /// Returns true if the overlay should say that the request is done. Other answers have their own window. The stop
    /// also ends what is still going on there. It's requested later, too, if the user says that the words weren't a
    /// request.
    std::function<Task<bool>(Transcript, std::stop_token)> handle;
};
