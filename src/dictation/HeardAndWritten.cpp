#include "dictation/HeardAndWritten.h"

#include "ai/prompts/OrderedText.h"
#include "base/text/Courtesies.h"
#include "base/text/Words.h"
#include "dictation/requests/SpokenLanguages.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Words of a short dictation.
constexpr qsizetype few = 8;

QStringList differentWordsIn(const QString& text, qsizetype shortest = 1)
{
    QStringList words = wordsIn(text, shortest);
    words.removeDuplicates();
    return words;
}

const QRegularExpression& sentenceEnd()
{
    static const QRegularExpression mark(uR"([.!?:)。！？]\s*$)"_s);
    return mark;
}

/// Models give up in the midst of a long dictation, or sum it up in its own words.
bool isPartLost(const QString& text, const QString& said)
{
    constexpr qsizetype longWord = 5;
    constexpr qsizetype many = 15;
    const QStringList heard = wordsIn(said, longWord);
    const QStringList written = wordsIn(text, longWord);
    const QStringList different = differentWordsIn(said, longWord);
    if (different.size() < many || !areMostlyIn(written, heard))
        return false;
    const QStringList end = heard.last(heard.size() / 4);
    if (countShared(end, written) * 4 >= end.size())
        return countShared(different, written) * 2 <= different.size();
    // "Scratch everything after the kitchen" names where the text ends.
    const QStringList lastWritten = written.last(std::min<qsizetype>(written.size(), 8));
    return std::ranges::none_of(
        heard.last(2), [&](const QString& word) { return word.size() >= longWord && lastWritten.contains(word); });
}

/// "8 p.m.", "8:15 Uhr", "ASAP"
bool isAbbreviated(const QString& text)
{
    static const QRegularExpression digit(uR"(\d)"_s);
    return text == text.toUpper() || (text.contains(digit) && wordsIn(text).size() <= 2);
}

/// How many words the text begins with, up to a comma or a line's end, that stand there in the dictation, too.
qsizetype countGreetingWords(const QString& text, const QStringList& heard)
{
    static const QRegularExpression greeting(uR"(^[^,.!?\n]{1,40}[,!\n])"_s);
    const QStringList words = wordsIn(greeting.match(text).captured());
    return heard.size() >= words.size() && heard.first(words.size()) == words ? words.size() : 0;
}

/// "What time are you coming?" has become "I'm coming at three.", whose beginning is new or moved.
bool isAnswer(const QString& text, const QString& said)
{
    static const QRegularExpression questionMark(u"[?؟？]"_s);
    static const QRegularExpression anyMark(u"[.,!?؟。！？]"_s);
    const qsizetype greeting = countGreetingWords(text, wordsIn(said));
    const QStringList heard = wordsIn(said).sliced(greeting);
    const QStringList written = wordsIn(text).sliced(greeting);
    const bool asks = said.contains(questionMark);
    // Many recognisers write no marks.
    if (heard.isEmpty() || written.isEmpty() || text.contains(questionMark) || (!asks && said.contains(anyMark)))
        return false;
    const auto isHeard = [&](const QString& word) { // "hab" and "habe", but not "puedes" and "puedo"
        return std::ranges::any_of(heard, [&](const QString& other) {
            return other == word ||
                   (other.size() > 1 && word.size() > 1 && (other.startsWith(word) || word.startsWith(other)));
        });
    };
    const auto begin =
        std::ranges::find_if(heard, [&](const QString& word) { return holdsAlike({written.first()}, word); });
    if (begin == heard.end()) // "Because" may have been heard as "cause"
        return asks || written.size() - std::ranges::count_if(written, isHeard) > 1;
    constexpr qsizetype mostFillers = 3; // "so you know"
    const QStringList skipped = heard.first(begin - heard.begin());
    const auto isMoved = [&](const QString& word) { // "kommt" and "kommen"
        constexpr qsizetype stem = 4;
        return std::ranges::any_of(written, [&](const QString& other) {
            return other == word || (word.size() >= stem && other.startsWith(word.first(stem)));
        });
    };
    return (asks && heard.size() <= few && skipped.size() > mostFillers) || std::ranges::any_of(skipped, isMoved);
}

/// Of a short dictation next to nothing may be left: "7:30" has no word of "half past seven". But "You're welcome!" has
/// others than "Thank you for the photos."
bool hasOtherWords(const QString& text, const QString& said)
{
    const QStringList heard = differentWordsIn(said);
    const QStringList written = differentWordsIn(text);
    const qsizetype alike =
        std::ranges::count_if(written, [&](const QString& word) { return holdsAlike(heard, word); });
    return alike * 2 < written.size();
}
} // namespace

bool isSomethingElse(const QString& text, const Transcript& transcript)
{
    const QString& said = transcript.text;
    if (isPartLost(text, said))
        return true;
    if (namesLanguage(said))
        return false;
    const qsizetype saidWords = differentWordsIn(said).size();
    const qsizetype writtenWords = differentWordsIn(text).size();
    const bool isOverSelection = !transcript.selection.trimmed().isEmpty();
    if (saidWords <= 1 || (saidWords <= few && isAbbreviated(text)))
        return false;
    if (!isOverSelection && (saidWords <= few || said.trimmed().endsWith(u'?')) && isAnswer(text, said))
        return true;
    if (isOverSelection && text.size() * 3 < transcript.selection.size()) // "Done!" is no mail made more polite
        return hasOtherWords(text, said + u' ' + transcript.selection);
    if (saidWords <= few && writtenWords <= std::max<qsizetype>(saidWords + 1, 5))
        return !isOverSelection && hasOtherWords(text, said);
    // Every text has words like "you" and "the", and "Got it!" no others.
    const bool hasNoOthers = wordsIn(text, 4).isEmpty() && !isAbbreviated(text);
    const qsizetype shortest = hasNoOthers || wordsIn(said, 4).isEmpty() ? 1 : 4;
    const QStringList heard = differentWordsIn(said, shortest);
    const QStringList written = differentWordsIn(text, shortest);
    const qsizetype compared = std::min(heard.size(), written.size());
    const bool isMostlyLost = writtenWords * 2 < saidWords;
    const bool isLongSelection = differentWordsIn(transcript.selection, 5).size() > few;
    return compared > 0 && countShared(heard, written) * 4 <= compared * (isMostlyLost ? 3 : 2) &&
           countShared(written, wordsIn(transcript.selection, isLongSelection ? 5 : shortest)) == 0;
}

bool isOrderGivenBack(const QString& text, const Transcript& transcript, bool isCalledText, bool isSmallModel)
{
    const QStringList written = wordsIn(text);
    const QStringList selected = wordsIn(transcript.selection);
    if (transcript.purpose == Transcript::Purpose::text || transcript.selection.trimmed().isEmpty() ||
        written.isEmpty() || !areMostlyIn(written, wordsIn(transcript.text)) || areMostlyIn(written, selected))
        return false;
    if (ordersText(transcript.text)) // of "say sure" comes "Sure!"
        return written.contains(wordsIn(withoutCourtesies(transcript.text)).value(0));
    const bool isSpoken = transcript.source == Transcript::Source::spoken;
    const bool isPhrase = selected.size() <= few / 2 && !transcript.selection.contains(sentenceEnd());
    // Who speaks mostly dictates a text, and large models know one. But an order is short, and of more than a phrase
    // more would be lost than comes.
    const bool isText = (isCalledText && !isSmallModel) || (isSpoken && isPhrase) ||
                        ((isCalledText || isSpoken) && written.size() >= selected.size());
    return !isText;
}

QString withoutAdditions(const QString& text, const QString& said)
{
    static const QRegularExpression label(uR"(^[*_#>]*([^:：\n]{2,60})[:：][*_]*\s*(?=\S))"_s);
    static const QRegularExpression emphasis(uR"(^(?:\*\*([^*]+)\*\*|> ([^\n]+))$)"_s);
    static const QRegularExpression parting(uR"(\n\s*(?:-{3,}\s*)?)"_s);
    static const QRegularExpression blankLine(uR"(\n\s*\n(?:-{3,}\s*)?)"_s);
    const QStringList heard = wordsIn(said);
    const auto isForeign = [&](const QString& part) {
        const QStringList words = wordsIn(part, 4); // every text has words like "the"
        return !words.isEmpty() && countShared(words, heard) == 0;
    };
    // A closing with a name, which mails get, is short and no sentence. So is a name that was misheard.
    const auto isRemark = [&](const QString& part) {
        const qsizetype size = wordsIn(part).size();
        return isForeign(part) && (size > 8 || (size > 3 && part.contains(sentenceEnd())));
    };
    QString rest = text;
    if (const QRegularExpressionMatch found = label.match(rest);
        found.hasMatch() && isForeign(found.captured(1)) &&
        countShared(heard, wordsIn(rest.sliced(found.capturedEnd()))) > 0)
        rest.remove(0, found.capturedLength());
    // "Original: …\nCleaned: …"
    qsizetype words = 0;
    qsizetype line = 0;
    for (const QRegularExpressionMatch& found : parting.globalMatch(rest)) {
        words += wordsIn(rest.sliced(line, found.capturedStart() - line)).size();
        line = found.capturedEnd();
        if (words * 4 < heard.size() * 3)
            continue;
        const QString second = rest.sliced(line);
        if (haveSameWords(rest.first(found.capturedStart()), said) && haveSameWords(second, said))
            return withoutAdditions(second, said);
        break;
    }
    QList<QRegularExpressionMatch> gaps;
    for (const QRegularExpressionMatch& found : blankLine.globalMatch(rest))
        gaps << found;
    qsizetype end = rest.size();
    while (!gaps.isEmpty() && isRemark(rest.sliced(gaps.last().capturedEnd(), end - gaps.last().capturedEnd())))
        end = gaps.takeLast().capturedStart();
    if (areMostlyIn(heard, wordsIn(rest.first(end))))
        rest.truncate(end);
    // Of a dictated sign the word would be missing.
    const QRegularExpressionMatch found = emphasis.match(rest);
    const bool isAllWritten = found.hasMatch() && countShared(heard, wordsIn(rest)) == heard.size();
    return isAllWritten ? found.captured(1) + found.captured(2) : rest;
}
