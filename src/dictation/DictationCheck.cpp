#include "dictation/DictationCheck.h"

#include "ai/prompts/TextRequest.h"
#include "base/text/Courtesies.h"
#include "base/text/Text.h"
#include "base/text/Words.h"
#include "dictation/requests/SpokenLanguages.h"
#include "dictation/Salutations.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The most words that a short selection can have.
constexpr qsizetype maxShortSelection = 8;

const QRegularExpression sentenceEnd(uR"([.!?:)。！？]\s*$)"_s);

/// Whether part of the dictation is missing. Some models stop in the middle of a long one, or summarize it in the
/// user's own words.
bool isPartLost(const QString& text, const QString& said)
{
    constexpr qsizetype longWord = 5;
    constexpr qsizetype minDistinctWords = 15;
    const QStringList heard = wordsIn(said, longWord);
    const QStringList written = wordsIn(text, longWord);
    QStringList distinctWords = heard;
    distinctWords.removeDuplicates();
    const bool isSummary = written.size() * 3 < heard.size();
    if (distinctWords.size() < minDistinctWords || !(isSummary || areMostlyIn(written, heard)))
        return false;
    const QStringList end = heard.last(heard.size() / 4);
    if (countShared(end, written) * 4 >= end.size())
        return countShared(distinctWords, written) * 2 <= distinctWords.size();
    // If the user said "Scratch everything after the kitchen," the text should end there, and nothing is lost.
    const QStringList lastWritten = written.last(std::min<qsizetype>(written.size(), 8));
    return std::ranges::none_of(
        heard.last(2), [&](const QString& word) { return word.size() >= longWord && lastWritten.contains(word); });
}

/// "8 p.m.", "8:15 Uhr", "ASAP"
bool isAbbreviated(const QString& text)
{
    static const QRegularExpression digit(uR"(\d)"_s);
    return wordsIn(text).size() <= 2 && (text == text.toUpper() || text.contains(digit));
}

/// Whether the text greets someone whom the user only mentioned: "Could you tell Eva that it's ready?" became "Hi Eva,
/// it's ready." With "Good morning Eva, where is the key?" the user was already talking to her.
bool isMessageRequested(const QString& text, const QString& said)
{
    constexpr auto options = QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption;
    static const QRegularExpression greeting(uR"(^\W*(\p{L}+),? (?:\p{L}+ )?(\p{L}+)[,!\n])"_s, options);
    const QRegularExpressionMatch found = greeting.match(text);
    return found.hasMatch() && countShared({found.captured(1).toLower()}, wordsIn(said)) == 0 &&
           said.contains(QRegularExpression(uR"(\w\s+\w+\s+%1\b(?!,))"_s.arg(found.captured(2)), options));
}

/// "What time are you coming?" has become "I'm coming at three."
bool isAnswer(const QString& text, const QString& said)
{
    static const QRegularExpression questionMark(u"[?؟？]"_s);
    const QStringList written = wordsIn(text);
    return said.trimmed().right(1).contains(questionMark) && !text.contains(questionMark) &&
           countShared(written, wordsIn(said)) < written.size() && !isCompleteEmail(text) &&
           !isMessageRequested(text, said);
}

/// Whether the text has almost no words from `other`, except short ones like "you" and "the," which are in every
/// text.
bool hasOtherWords(const QString& text, const QString& other)
{
    constexpr qsizetype longWord = 4;
    const QStringList known = wordsIn(other);
    QString spelled; // single letters joined into words: "s m i t h" becomes "smith"
    for (const QString& word : known)
        spelled += word.size() == 1 ? word : u" "_s;
    const auto isKnown = [&](const QString& word) { // "spring sale" may become "#SpringSale"
        return spelled.contains(word) || std::ranges::any_of(known, [&](const QString& start) {
                   return word == start || (start.size() >= longWord && word.startsWith(start));
               });
    };
    const QStringList words = wordsIn(text);
    const QStringList longWords = wordsIn(text, longWord);
    return std::ranges::count_if(words, isKnown) * 2 < words.size() &&
           std::ranges::count_if(longWords, isKnown) * 10 <= longWords.size();
}
} // namespace

bool differsFromDictation(const QString& text, const Transcript& transcript)
{
    const QString& said = transcript.text;
    const qsizetype selectedWords = wordsIn(transcript.selection.text).size();
    if (isPartLost(text, said) || (selectedWords == 0 && isAnswer(text, said)))
        return true;
    const qsizetype dictatedWordCount = wordsIn(said).size();
    const bool isShort = selectedWords > 0 ? selectedWords <= maxShortSelection : dictatedWordCount <= 1;
    return !isShort && !isAbbreviated(text) && !mentionsLanguage(said) &&
           hasOtherWords(text, said + u'\n' + transcript.selection.text);
}

bool isRequestRepeated(const QString& text, const Transcript& transcript, bool isDeclaredText, bool isSmallModel)
{
    const QStringList written = wordsIn(text);
    const QStringList selected = wordsIn(transcript.selection.text);
    if (transcript.purpose == Transcript::Purpose::text || transcript.selection.isBlank() || written.isEmpty() ||
        !areMostlyIn(written, wordsIn(transcript.text)) || areMostlyIn(written, selected))
        return false;
    if (asksForText(transcript.text)) // "say sure" becomes "Sure!"
        return written.contains(wordsIn(withoutCourtesies(transcript.text)).value(0));
    const bool isSpoken = transcript.source == Transcript::Source::spoken;
    const bool isPhrase = selected.size() <= maxShortSelection / 2 && !transcript.selection.text.contains(sentenceEnd);
    // Believe a large model that calls the words text. Words that were spoken, or that a small model calls text, are
    // text unless they're shorter than what they'd replace. Spoken words can always replace a short phrase.
    const bool isText = (isDeclaredText && !isSmallModel) || (isSpoken && isPhrase) ||
                        ((isDeclaredText || isSpoken) && written.size() >= selected.size());
    return !isText;
}

bool mayBeClaim(const QString& text, const QString& request)
{
    constexpr qsizetype maxClaimLength = 150;
    constexpr qsizetype longWord = 4;
    static const QRegularExpression greeting(uR"(^\P{L}*(?:\p{L}{2,6},? )?(\p{L}+)[,:!])"_s); // "Hi Marcus," "Marcus:"
    static const QRegularExpression largeNumber(uR"(\d{3,})"_s); // times, which are often added, have fewer digits
    const QString plainRequest = withoutCourtesies(request);
    const QStringList requestWords = wordsIn(plainRequest);
    const QStringList written = wordsIn(text);
    if (requestWords.isEmpty() || written.isEmpty() || text.size() > maxClaimLength || text.contains(u'\n') ||
        endsInQuestionMark(text) || requestWords.contains(greeting.match(text.toLower()).captured(1)) ||
        !request.contains(largeNumber.match(text).captured()))
        return false;

    const auto isInRequest = [&](const QString& word) { return containsSimilarWord(requestWords, word); };
    if (written.size() <= 3 && std::ranges::none_of(written, isInRequest)) // "Done!"
        return true;

    // A claim changes the verb, which is usually the first word of the request, but the last one in Turkish: "moved"
    // after "move", "abgesagt" after "sag", "silindi" after "sil". "Euros" after "euro" is only corrected.
    QStringList added = written;
    added.removeIf([&](const QString& word) { return requestWords.contains(word); });
    const QString& first = requestWords.first();
    const QString& last = requestWords.last();
    const bool isVerbChanged = std::ranges::any_of(added, [&](const QString& word) {
        return word.contains(first.left(3)) || (word.startsWith(last) && word.size() > last.size() + 1);
    });
    if (!isVerbChanged && (added.size() < 2 || (first.size() > 1 && written.first() == first)))
        return false;

    // With another verb, a claim still repeats the rest of the request. "Wish her good luck for the exam" only becomes
    // "Good luck with your exam!", and a message to Marcus has nothing of the beginning of "Let Marcus know I'm late."
    const QStringList beginning = wordsIn(plainRequest, longWord).mid(0, 2);
    const bool isRestRepeated =
        written.size() * 4 >= requestWords.size() * 3 &&
        std::ranges::any_of(beginning, [&](const QString& word) { return containsSimilarWord(written, word); });
    const QStringList longWords = wordsIn(text, longWord);
    return (isVerbChanged || isRestRepeated) && std::ranges::count_if(longWords, isInRequest) * 3 >= longWords.size();
}

QString withoutAdditions(const QString& text, const QString& said)
{
    // Code like "with open(path) as f:" or "services:" has brackets, or indented lines below it. "At 4:30" is a time.
    static const QRegularExpression label(
        uR"(^[*_#>]*((?:(?!\w\()[^:：\n]){2,60})[:：](?!\d)[*_]*+(?!\s*\n\h+\S)\s*(?=\S))"_s);
    static const QRegularExpression emphasis(uR"(^(?:\*\*([^*]+)\*\*|> ([^\n]+))$)"_s);
    static const QRegularExpression parting(uR"(\n\s*(?:-{3,}\s*)?)"_s);
    static const QRegularExpression blankLine(uR"(\n\s*\n(?:-{3,}\s*)?)"_s);
    const QStringList heard = wordsIn(said);
    const auto isForeign = [&](const QString& part) {
        const QStringList words = wordsIn(part, 4); // every text has words like "the"
        return !words.isEmpty() && countShared(words, heard) == 0;
    };
    // Email closings and misheard names aren't remarks. They're short, and they aren't sentences.
    const auto isRemark = [&](const QString& part) {
        const qsizetype size = wordsIn(part).size();
        return isForeign(part) && (size > 8 || (size > 3 && part.contains(sentenceEnd)));
    };
    QString rest = text;
    if (const QRegularExpressionMatch found = label.match(rest); found.hasMatch() && isForeign(found.captured(1))) {
        const QString below = rest.sliced(found.capturedEnd());
        const bool isGreeting = isCompleteEmail(rest) && !isCompleteEmail(below);
        if (!isGreeting && countShared(heard, wordsIn(below)) > 0)
            rest = below;
    }
    // Some models repeat the original first ("Original: …\nCleaned: …"). Keep only the second version.
    qsizetype wordCount = 0;
    qsizetype line = 0;
    for (const QRegularExpressionMatch& found : parting.globalMatch(rest)) {
        wordCount += wordsIn(rest.sliced(line, found.capturedStart() - line)).size();
        line = found.capturedEnd();
        if (wordCount * 4 < heard.size() * 3)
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
    // If the user dictated the symbol itself ("greater than"), those words would be missing, so keep the symbol.
    const QRegularExpressionMatch found = emphasis.match(rest);
    const bool isFullyRepeated = found.hasMatch() && countShared(heard, wordsIn(rest)) == heard.size();
    return isFullyRepeated ? found.captured(1) + found.captured(2) : rest;
}
