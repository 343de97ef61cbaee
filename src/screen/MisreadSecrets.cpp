#include "screen/MisreadSecrets.h"

#include "ai/secrets/PasswordPatterns.h"
#include "ai/secrets/SecretScanner.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// True if the text mixes uppercase and lowercase, and switches between uppercase, lowercase, and digits about every
/// three characters. Identifiers have longer words, and hashes have only one case.
bool looksRandom(const QString& run)
{
    static const QRegularExpression word(uR"(\p{Lu}+\p{Ll}*|\p{Ll}+|\d+)"_s);
    qsizetype wordCount = 0;
    for (auto matches = word.globalMatch(run); matches.hasNext(); matches.next())
        ++wordCount;
    return wordCount * 10 >= run.size() * 3 && !run.isLower() && !run.isUpper();
}
} // namespace

bool MisreadSecrets::mayBeIn(const QString& text)
{
    static const QRegularExpression longRun(uR"([\p{Lu}\p{Ll}\d]{18,})"_s);
    for (const QRegularExpressionMatch& run : longRun.globalMatch(text)) {
        if (looksRandom(run.captured()))
            return true;
    }
    static const QRegularExpression singleCaseKey(uR"(\b(?:sk-or-\S{12}|A[KS]IA\w{12}))"_s);
    static const auto* const passwords = new SecretScanner({{u"Password"_s, PasswordPatterns::inRecognizedText()}});
    // On a login page, the password may be anywhere: "Forgot your password?"
    static const QRegularExpression mention(PasswordPatterns::mention());
    static const QRegularExpression likelyPassword(PasswordPatterns::likelyWord());
    static const QRegularExpression randomWord(PasswordPatterns::randomWord());
    return text.contains(singleCaseKey) || text.contains(randomWord) || !passwords->scan(text).isEmpty() ||
           (text.contains(mention) && text.contains(likelyPassword));
}
