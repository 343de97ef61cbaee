#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

/// Puts a translation in the place of the selection.
namespace Translation {

bool isTranslationRequest(const Transcript& transcript);
/// The route. Throws a `MissingInputError` without a language or a text.
Task<bool> processTranslation(Transcript transcript, std::stop_token stop);

/// Asks for the language, and translates under the progress window. Throws a `RequestError`.
Task<> processTranslationWithProgress(QString text, std::optional<Application> target);

} // namespace Translation
