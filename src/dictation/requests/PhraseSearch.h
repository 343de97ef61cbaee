#pragma once

#include "dictation/Transcript.h"

/// Looks for phrases in a transcript, by the rules of `Transcript::contains`. It only prepares the text once, so that
/// it can check thousands of phrases.
class PhraseSearch
{
public:
    explicit PhraseSearch(const Transcript& transcript);

    /// Never finds an empty phrase, or one that only consists of punctuation that doesn't count.
    bool contains(QStringView phrase) const;
    bool startsWith(QStringView phrase) const;
    /// Doesn't find "translate" in "translated."
    bool startsWithWords(QStringView phrase) const;

private:
    Transcript::Source m_source;
    QByteArray m_text;
};
