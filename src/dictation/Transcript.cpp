/*
 * Builds transcripts and answers questions about their words: whether they may be pasted as they
 * are, and where the first sentence ends.
 */
#include "dictation/Transcript.h"

#include "ai/prompts/TextRequest.h"
#include "dictation/requests/PhraseSearch.h"
#include "dictation/TextPlace.h"
#include "platform/KeyWatcher.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

Transcript Transcript::forTarget(std::optional<Application> target, const Selection& selection)
{
    const QString page = target ? Workspace::shared().windowTitle(*target) : QString();
    // Copied before `target` is moved into the result, because the initializers run in order and
    // later ones still need the window.
    const Application window = target.value_or(Application());
    return {.target = std::move(target),
            .page = page,
            .selection = selection,
            .lastMove = lastMoveAt(window, page),
            .textBefore = KeyWatcher::shared().textBefore(window)};
}

bool Transcript::contains(QStringView phrase) const
{
    return PhraseSearch(*this).contains(phrase);
}

bool Transcript::canPasteVerbatim() const
{
    // An unread selection might hold text, so it only matters if the words sound like a request.
    const bool mayChangeSelection = !selection.isBlank() || (selection.isUnread && asksForText(text));
    return source == Source::spoken && (!mayChangeSelection || purpose == Purpose::text);
}

QString Transcript::firstSentence() const
{
    // Ignores the periods in "Dr. Lee," "John F. Kennedy," "5 p.m. Monday," "3.5," and "well... no."
    static const QRegularExpression end(
        uR"([。！？]|(?:[!?؟]|(?<!\bMr|\bMrs|\bMs|\bDr|\bProf|\bSt|\bvs|\b[A-HJ-Z]|\.\p{L}|\.)\.)(?=["”]?\s+[^\s\p{Ll}]))"_s,
        QRegularExpression::UseUnicodePropertiesOption);
    // The single capitals leave out "I", so "So do I. Then we left." ends after "I."
    const QRegularExpressionMatch match = end.match(text);
    return (match.hasMatch() ? text.left(match.capturedEnd()) : text).trimmed();
}
