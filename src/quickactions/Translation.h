#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

/// Replaces selected text with its translation.
namespace Translation {

bool isTranslationRequest(const Transcript& transcript);
/// Handles dictated and typed requests, as the `handle` of a `Route`. Throws a `MissingInputError` if there's no
/// language or no text.
Task<bool> processTranslation(Transcript transcript, std::stop_token stop);

/// Asks for the language, and shows the progress window while translating. Throws a `RequestError`.
Task<> processTranslationWithProgress(QString text, std::optional<Application> target);

} // namespace Translation
