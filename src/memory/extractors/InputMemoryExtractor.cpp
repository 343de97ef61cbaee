#include "memory/extractors/InputMemoryExtractor.h"

#include "memory/extractors/LetterHabits.h"
#include "memory/UserMemoryMaintenance.h"

#include <QMultiHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QStringList wordsOf(const QString& text)
{
    return text.simplified().split(u' ', Qt::SkipEmptyParts);
}

bool differsInFirstLetterAlone(const QString& word, const QString& other)
{
    const qsizetype rest = std::ranges::find_if(word, [](QChar unit) { return unit.isLetter(); }) - word.begin() + 1;
    return word.mid(rest) == other.mid(rest);
}

/// Bullets and dashes leave it as it was.
bool beginsSentenceAfter(const QString& word, bool beganOne)
{
    static const QRegularExpression end(uR"([.!?…:]["'”’)\]*]*$)"_s);
    return word.contains(end) || (beganOne && std::ranges::none_of(word, [](QChar unit) { return unit.isLetter(); }));
}

void extractTerminologyCorrections(const QString& input, const QString& output)
{
    QMultiHash<QString, QString> spellings;
    for (const QString& word : wordsOf(input)) {
        if (characterCount(word) > 3 && !spellings.contains(word.toLower(), word))
            spellings.insert(word.toLower(), word);
    }
    for (const QString& line : output.split(u'\n')) {
        bool beginsSentence = true;
        for (const QString& word : wordsOf(line)) {
            const QStringList given = spellings.values(word.toLower());
            const auto corrected = std::ranges::find_if(given, [&](const QString& spelling) {
                return spelling != word && !(beginsSentence && differsInFirstLetterAlone(word, spelling));
            });
            if (corrected != given.end())
                UserMemoryMaintenance::saveWithDedup(u"Prefers '%1' over '%2'"_s.arg(word, *corrected),
                                                     MemoryCategory::terminology);
            beginsSentence = beginsSentenceAfter(word, beginsSentence);
        }
    }
}
} // namespace

void InputMemoryExtractor::extract(const QString& input, const QString& output, const FormattingContext& context)
{
    if (!UserMemoryMaintenance::canLearn())
        return;
    if (context.appType.kind == TextFormat::email)
        LetterHabits::extractEmailSignature(output, context.appType.name(), LetterHabits::Source::formatted);
    LetterHabits::extractGreeting(output, context.appType.name(), LetterHabits::Source::formatted);
    extractTerminologyCorrections(input, output);
}
