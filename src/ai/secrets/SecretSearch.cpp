#include "ai/secrets/SecretSearch.h"

#include "ai/secrets/CopiedPasswords.h"
#include "ai/secrets/PasswordPatterns.h"
#include "ai/secrets/PasswordTables.h"
#include "ai/secrets/SecretScanner.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// A shorter key is a dummy such as "none", which may be a word in any text.
constexpr qsizetype minKeyLength = 16;

/// Finds the end of a private key, as in a terminal that has scrolled. The other patterns only know how keys begin.
QList<DetectedSecret> restOfPrivateKey(const QString& text)
{
    static const QRegularExpression end(
        uR"((?<![A-Za-z0-9+/])[A-Za-z0-9+/]{30,}+=*(?:\s++[A-Za-z0-9+/]{1,29}=*)?\s++-----END (?:[A-Z]+ )?PRIVATE KEY)"_s);
    QList<DetectedSecret> found;
    for (const QRegularExpressionMatch& match : end.globalMatch(text)) {
        const QStringView before = QStringView(text).first(match.capturedStart());
        if (before.lastIndexOf(u"-----BEGIN") <= before.lastIndexOf(u"-----END"))
            found << DetectedSecret::of(u"Rest of a private key"_s, match.captured());
    }
    return found;
}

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

bool hasLikelyPassword(QString text)
{
    static const QRegularExpression punctuation(uR"([\s'"‘’“”,;:()]+)"_s);
    static const QRegularExpression likelyPassword(PasswordPatterns::likelyWord());
    return text.replace(punctuation, u" "_s).contains(likelyPassword);
}
} // namespace

QList<DetectedSecret> secretsByPattern(const QString& text)
{
    const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
    static const auto* const organization = new SecretScanner(rules ? rules->secretPatterns : SecretPatterns());
    return SecretScanner::shared().scan(text) + passwordTables(text) + organization->scan(text);
}

QList<DetectedSecret> possiblePasswords(QString text)
{
    text.replace(u"\\n"_s, u"\n"_s); // emails are part of a prompt as JSON
    static const QString user =
        uR"((?:%1?[a-z][\w.@-]* +/ +|%1[a-z][\w.@-]* +)?)"_s.arg(uR"((?:\pL[\pL -]{0,20}: *))"_s);
    static const QRegularExpression line(
        uR"((?:^|[\t|]) *%1(%2) *\r?(?=[\t|]|$))"_s.arg(user, PasswordPatterns::randomWord()),
        QRegularExpression::MultilineOption);
    // Below an email address or "admin", in the next cell, and at the end of the same line, even "lampe4711" is a
    // password. But a cell may also contain "iPhone15", "bmiller42", or the number of an order.
    static const QRegularExpression login(
        uR"((?:(?:(?<!\S)%1|^ *(?:admin|root))(?::? +(?:/ +)?|\t%3|\r?\n *)|(?:^|[;|])%1[:;|]%3))"
        uR"((?![@#])(%2) *\r?(?=\t|$))"_s.arg(uR"([\w.+-]+@[\w.-]+\.\pL{2,})"_s, PasswordPatterns::wordWithDigit(),
                                              uR"((?=\S*\p{Ll}{3}\S*\d{3}))"_s),
        QRegularExpression::MultilineOption);
    // In a list such as "User: anna", any word after "Password:" is one, unless it repeats the value before it, as the
    // type "string" does, or is the "required" of a form.
    static const QRegularExpression labels(
        uR"(^ *\pL[\pL’' -]{0,24}: *(\S+)[ ,]*(?:\r?\n *)?%1 ?: *)"
        uR"((?!\1|(?i:pass|requ[ei]|optional|erforderlich|obligat))([^\s.,;:()\[\]{}<>"'`$*•●/\\=|]{6,32}) *\r?$)"_s
            .arg(PasswordPatterns::mention()),
        QRegularExpression::MultilineOption);
    // A file or a product, such as "Chapter2a-Draft". Hardly any random password contains a word.
    static const QRegularExpression name(uR"(^ *(?=\S*\p{Ll}{5})[\pL\d_]+(?:-[\pL\d_]+)? *\r?$)"_s);
    static const QRegularExpression endOfBase64(uR"([A-Za-z0-9+/]{30}\r?\n$)"_s); // its last line may be short
    QList<DetectedSecret> found;
    for (const QRegularExpression& pattern : {login, labels}) {
        for (const QRegularExpressionMatch& match : pattern.globalMatch(text))
            found << DetectedSecret::of(possiblePassword, match.captured(match.lastCapturedIndex()));
    }
    for (const QRegularExpressionMatch& match : line.globalMatch(text)) {
        const QString before = text.sliced(std::max<qsizetype>(0, match.capturedStart() - 32),
                                           std::min<qsizetype>(32, match.capturedStart()));
        if (!match.captured().contains(name) && !before.contains(endOfBase64))
            found << DetectedSecret::of(possiblePassword, match.captured(1));
    }
    return found;
}

Task<QList<DetectedSecret>> secretsIn(QString text)
{
    const QMap<AIProvider, QString> keys = co_await Settings::shared().apiKeys();
    QList<DetectedSecret> secrets =
        secretsByPattern(text) + restOfPrivateKey(text) + possiblePasswords(text) + CopiedPasswords::in(text);
    for (const auto& [provider, key] : keys.asKeyValueRange()) {
        if (key.size() < minKeyLength || !text.contains(key))
            continue;
        const auto storedKey = DetectedSecret::of(u"%1 API key"_s.arg(info(provider).displayName), key);
        if (std::ranges::find(secrets, storedKey.hash, &DetectedSecret::hash) == secrets.end())
            secrets.append(storedKey);
    }
    co_return secrets;
}

bool mayHaveSecret(const QString& text)
{
    return hasLikelyPassword(text) || windowMayHaveSecret(text) || !secretsByPattern(text).isEmpty();
}

bool windowMayHaveSecret(const QString& text)
{
    static const QRegularExpression longRun(uR"([\p{Lu}\p{Ll}\d]{18,})"_s);
    for (const QRegularExpressionMatch& run : longRun.globalMatch(text)) {
        if (looksRandom(run.captured()))
            return true;
    }
    static const QRegularExpression singleCaseKey(uR"(\b(?:sk-or-\S{12}|A[KS]IA\w{12}))"_s);
    // "API token", and below it "7df fe52c37203…". Without such a name, it may also be the hash of a commit.
    static const QRegularExpression namedKey(
        uR"(\b(?:api|key|secret|token)\b\W{1,5}(?:\S{1,10}\s){0,2}(?=[a-z]*\d)[a-z\d]{12,})"_s,
        QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression randomWord(PasswordPatterns::randomWord());
    static const auto* const passwords = new SecretScanner({{u"Password"_s, PasswordPatterns::inRecognizedText()}});
    // On a login page, the password may be anywhere: "Forgot your password?"
    static const QRegularExpression mention(PasswordPatterns::mention());
    return text.contains(singleCaseKey) || text.contains(namedKey) || text.contains(randomWord) ||
           !passwords->scan(text).isEmpty() || !CopiedPasswords::in(text).isEmpty() ||
           (text.contains(mention) && hasLikelyPassword(text));
}
