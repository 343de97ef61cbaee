#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

/// Asks the model to describe the project that the user is working on, and writes the description to a new README next
/// to any existing one. Both functions end with an alert that names the file, or throw a `RequestError`.
namespace ReadmeGeneration {

/// Whether the user asks for a README in a code editor.
bool isRequested(const Transcript& transcript);
/// Handles dictated and typed requests, as the `handle` of a `Route`.
Task<bool> processReadmeGeneration(Transcript transcript, std::stop_token stop);

Task<> processReadmeGenerationWithProgress(std::optional<Application> target);

} // namespace ReadmeGeneration
