#pragma once

#include "dictation/Transcript.h"

/// Looks for phrases in a transcript, by the rules of `Transcript::contains`. The text is prepared once, so that
/// thousands of phrases can be tried.
class PhraseSearch
{
public:
    explicit PhraseSearch(const Transcript& transcript);

    /// A blank phrase is in no text, nor is one that is nothing but the punctuation that doesn't count.
    bool contains(QStringView phrase) const;
    bool startsWith(QStringView phrase) const;
    /// Not with "translated" for "translate".
    bool startsWithWords(QStringView phrase) const;

private:
    Transcript::Source m_source;
    QByteArray m_text;
};
