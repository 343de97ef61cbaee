#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

/// Has the model describe the project that the user works on, and writes that beside the README it may have. Both ways
/// end with an alert that names the file, or throw a `RequestError`.
namespace ReadmeGeneration {

/// Asked for in a code editor.
bool isRequested(const Transcript& transcript);
/// The route.
Task<bool> processReadmeGeneration(Transcript transcript, std::stop_token stop);

Task<> processReadmeGenerationWithProgress(std::optional<Application> target);

} // namespace ReadmeGeneration
