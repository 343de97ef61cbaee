#pragma once

#include "dictation/Transcript.h"

/// What somebody wants translated.
struct TranslationRequest
{
    QString language; ///< empty when none was named
    QString text;     ///< empty when the selection is meant

    bool operator==(const TranslationRequest&) const = default;
};

/// Nothing when the text asks for no translation.
std::optional<TranslationRequest> parseTranslationRequest(const Transcript& transcript);
