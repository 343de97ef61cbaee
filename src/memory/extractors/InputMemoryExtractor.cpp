/*
 * Compares what the user dictated or typed with the finished text, to learn greetings, signatures
 * and spellings. Greetings and signatures go to `LetterHabits`, which gets the input too and can
 * check that the user really said them. Spellings are found by matching the words of both texts
 * without regard to case, so only changes in capital letters are noticed.
 */
#include "memory/extractors/InputMemoryExtractor.h"

#include "memory/extractors/LetterHabits.h"
#include "memory/UserMemoryMaintenance.h"

#include <QMultiHash>

using namespace Qt::StringLiterals;

namespace {
// Line breaks count as spaces here. Punctuation stays attached, so "github," and "GitHub" aren't
// taken for the same word.
QStringList wordsOf(const QString& text)
{
    return text.simplified().split(u' ', Qt::SkipEmptyParts);
}

/// A capital letter at the beginning may only be there because of grammar, or because a name was misheard.
bool differsOnlyInFirstLetter(const QString& word, const QString& other)
{
    // Compares everything after the first letter, even if a quotation mark comes before it.
    // "Github" and "github" both leave "ithub", but "GitHub" leaves "itHub". In a word without
    // letters, the position is past the end, and `mid` returns an empty string.
    const qsizetype secondLetter =
        std::ranges::find_if(word, [](QChar unit) { return unit.isLetter(); }) - word.begin() + 1;
    return word.mid(secondLetter) == other.mid(secondLetter);
}

void extractTerminologyCorrections(const QString& input, const QString& output)
{
    // Maps each lowercase word to all the ways it was spelled in the input. Words of up to three
    // characters are left out.
    QMultiHash<QString, QString> spellings;
    for (const QString& word : wordsOf(input)) {
        if (characterCount(word) > 3 && !spellings.contains(word.toLower(), word))
            spellings.insert(word.toLower(), word);
    }
    for (const QString& word : wordsOf(output)) {
        const QStringList dictatedSpellings = spellings.values(word.toLower());
        // An unchanged word never counts as corrected, since its rest is equal. For "github" in
        // the input and "GitHub" in the output, this saves "Prefers 'GitHub' over 'github'".
        const auto corrected = std::ranges::find_if(
            dictatedSpellings, [&](const QString& spelling) { return !differsOnlyInFirstLetter(word, spelling); });
        if (corrected != dictatedSpellings.end())
            UserMemoryMaintenance::saveWithDedup(u"Prefers '%1' over '%2'"_s.arg(word, *corrected),
                                                 MemoryCategory::terminology);
    }
}
} // namespace

void InputMemoryExtractor::extract(const QString& input, const QString& output, const FormattingContext& context)
{
    if (!UserMemoryMaintenance::canLearn())
        return;
    const LetterHabits::Letter letter{output, context.appType.name(), input};
    if (context.appType.kind == TextFormat::email)
        LetterHabits::extractEmailSignature(letter);
    LetterHabits::extractGreeting(letter);
    // In commands and code, capital letters depend on the programming language, not on the user.
    if (context.appType.kind != TextFormat::code && context.appType.kind != TextFormat::terminal)
        extractTerminologyCorrections(input, output);
}
