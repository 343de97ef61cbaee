#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

#include <functional>

/// One of the features that can answer a transcript. `handle` can refuse by throwing a `MissingInputError`.
struct Route
{
    std::function<bool(const Transcript&)> matches;
    /// Returns true if the overlay should say that the request is done, and false if the answer has its own window. The
    /// stop token also ends whatever is still running in that window. The user may say that the words weren't a
    /// request, so a stop can come even after this function has returned.
    std::function<Task<bool>(Transcript, std::stop_token)> handle;
};
