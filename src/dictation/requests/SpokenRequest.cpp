#include "dictation/requests/SpokenRequest.h"

#include "base/text/Courtesies.h"
#include "dictation/DictationSpacing.h"
#include "dictation/requests/PhraseSearch.h"
#include "dictation/Salutations.h"
#include "dictation/TargetContext.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Phrases may also begin with words like "please," so these are removed from the phrase and from the transcript.
QString withoutOpeningWords(const QString& text)
{
    // "Tell me what this does"
    static const QRegularExpression tellMe(uR"(^tell me\b\W*)"_s, QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression marks(uR"([.!?؟。！？]+)"_s);
    return withoutCourtesies(text).remove(tellMe).replace(marks, u" "_s);
}
} // namespace

bool asksFor(const Transcript& transcript, const QString& phrase)
{
    if (!transcript.mayBeText())
        return transcript.contains(phrase);
    const PhraseSearch text(withoutOpeningWords(transcript.text), Transcript::Source::spoken);
    return text.startsWithWords(withoutOpeningWords(phrase));
}

bool asksOnlyFor(const Transcript& transcript, const QString& phrase)
{
    const auto wordCount = [](const QString& text) { return withoutCourtesies(text).simplified().count(u' ') + 1; };
    return asksFor(transcript, phrase) && wordCount(transcript.text) <= wordCount(phrase) + 2;
}

bool isCorrespondence(const Transcript& transcript)
{
    if (!transcript.mayBeText() || addressesAssistant(transcript.text) || isOwnWindow(transcript.target))
        return false;
    const ApplicationKind kind = kindOfTarget(transcript.target);
    // "What's another word for this?" is about the selected text, and doesn't go on with it.
    const bool continuesText = transcript.selection.isBlank() && DictationSpacing::shared().isWithinText(transcript);
    return kind == ApplicationKind::mail || hasConversations(kind) ||
           ((continuesText || beginsWithGreeting(transcript.text)) && !isCode(transcript.target));
}
