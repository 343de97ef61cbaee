#pragma once

#include "dictation/Transcript.h"

/// What the user wants translated, and into which language.
struct TranslationRequest
{
    QString language; ///< empty if the user didn't name one
    QString text;     ///< empty for the selected text

    bool operator==(const TranslationRequest&) const = default;
};

/// Returns nothing if the text doesn't ask for a translation.
std::optional<TranslationRequest> parseTranslationRequest(const Transcript& transcript);
