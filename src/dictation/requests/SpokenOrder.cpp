/*
 * Decides whether words ask for something or are text meant for a reader. `isOrder` looks for a
 * phrase anywhere in typed words and declared requests, but spoken words must begin with it once
 * `withoutCourtesies` has cut the polite opening. `isForSomeone` builds on `isCorrespondence`, so
 * it's false outside mail and messaging apps, whatever the words say.
 */
#include "dictation/requests/SpokenOrder.h"

#include "dictation/requests/PhraseSearch.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
// Without Unicode properties, `\W*` would take the first letter of "Écris" for punctuation and
// strip it.
constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;
} // namespace

QString withoutCourtesies(const QString& text)
{
    // The group repeats, so openings can be stacked: "Okay. Could you please summarize this?"
    // becomes "summarize this?" A "please" further on stays.
    static const QRegularExpression courtesies(
        uR"(^\W*(?:(?:(?:can|could|would|will) you|(?:I want|I need|I['’]d like|I would like) you to|go ahead and|)"
        uR"(please|kindly|just|now|then|so|okay|ok|hey|um|uh|tell me)\b\W*)*)"_s,
        options);
    return QString(text).remove(courtesies);
}

bool isOrder(const Transcript& transcript, const QString& phrase)
{
    if (transcript.source == Transcript::Source::typed || transcript.purpose == Transcript::Purpose::request)
        return transcript.contains(phrase);
    static const QRegularExpression marks(uR"([.!?؟。！？]+)"_s);
    return PhraseSearch({withoutCourtesies(transcript.text).replace(marks, u" "_s)}).startsWithWords(phrase);
}

bool isCorrespondence(const Transcript& transcript)
{
    using enum ApplicationKind;
    // Without a target, the kind is `other`, so the words don't count as correspondence.
    const ApplicationKind kind = transcript.target ? transcript.target->kind : other;
    return transcript.source == Transcript::Source::spoken && transcript.purpose != Transcript::Purpose::request &&
           (kind == mail || kind == message || kind == slack);
}

bool isForSomeone(const Transcript& transcript)
{
    // Not "the US".
    static const QRegularExpression people(uR"(\b(?:(?i:you|yours?|we|ours?|I|me)|us)\b)"_s,
                                           QRegularExpression::UseUnicodePropertiesOption);
    return isCorrespondence(transcript) &&
           (transcript.text.contains(people) || transcript.firstSentence() != transcript.text.trimmed());
}
