#pragma once

#include "dictation/Transcript.h"

/// Looks for phrases in a transcript, by the rules of `Transcript::contains`. Prepares the text only once, so that
/// checking thousands of phrases is fast.
class PhraseSearch
{
public:
    explicit PhraseSearch(const Transcript& transcript) : PhraseSearch(transcript.text, transcript.source) {}
    PhraseSearch(const QString& text, Transcript::Source source);

    /// Never finds an empty phrase, or one that only consists of punctuation that is ignored.
    bool contains(QStringView phrase) const;
    /// The pattern has to be in lower case.
    bool matches(const QRegularExpression& pattern) const;
    /// Doesn't find "translate" in "translated."
    bool startsWithWords(QStringView phrase) const;

private:
    Transcript::Source m_source;
    QByteArray m_text;
};
