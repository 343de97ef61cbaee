/*
 * Finds secrets in two ways: with the patterns of a SecretScanner, and by looking for the user's
 * stored API keys as plain text. secretsIn() combines both and is a coroutine because it waits for
 * the keys. mayHaveSecret() tries its two quick expressions first and runs the patterns only if
 * neither decides.
 */
#include "ai/secrets/SecretSearch.h"

#include "ai/secrets/SecretScanner.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// A shorter key is a dummy such as "none", which may be a word in any text.
constexpr qsizetype minKeyLength = 16;

SecretPatterns allPatterns()
{
    SecretPatterns patterns = wellKnownSecrets();
    if (const auto& rules = EnterpriseConfigManager::shared().enterpriseState()) {
        // The added parentheses make the whole match the first group, which the scanner takes as
        // the secret. Being marked as certain, these matches skip the placeholder check.
        for (const auto& [type, pattern] : rules->secretPatterns.asKeyValueRange())
            patterns.append({type, u"(%1)"_s.arg(pattern), true});
    }
    return patterns;
}

/// Whether a word switches between uppercase, lowercase, and digits about every three characters. Names in code have
/// longer words, and hashes have only one case.
bool looksRandom(const QString& word)
{
    // count() includes overlapping matches. "x7Kq2Lm9Ra" has 6 changes in 10 characters, and 70 >=
    // 30, so it looks random. "Base64Encoder" has 2 in 13, and 30 < 39, so it doesn't.
    static const QRegularExpression change(u"[a-z][A-Z0-9]|[A-Z][0-9]|[0-9][A-Za-z]"_s);
    return (word.count(change) + 1) * 10 >= word.size() * 3 && !word.isLower() && !word.isUpper();
}
} // namespace

QList<DetectedSecret> secretsByPattern(const QString& text)
{
    // Built by the first call, even if several threads arrive at once. The organization's patterns
    // are read only then.
    static const auto* const scanner = new SecretScanner(allPatterns());
    return scanner->scan(text);
}

Task<QList<DetectedSecret>> secretsIn(QString text)
{
    const QMap<AIProvider, QString> keys = co_await Settings::shared().apiKeys();
    QList<DetectedSecret> secrets = secretsByPattern(text);
    for (const auto& [provider, key] : keys.asKeyValueRange()) {
        if (key.size() < minKeyLength || !text.contains(key))
            continue;
        const auto storedKey = DetectedSecret::of(u"%1 API key"_s.arg(info(provider).displayName), key);
        // A pattern may have found the same key already. Then its entry stays, and the key is
        // listed once.
        if (std::ranges::find(secrets, storedKey.hash, &DetectedSecret::hash) == secrets.end())
            secrets.append(storedKey);
    }
    co_return secrets;
}

bool mayHaveSecret(const QString& text)
{
    static const QRegularExpression mention(uR"(%1|\b(?:api|access|secret)[ _-]?(?:key|token))"_s.arg(passwordName()),
                                            QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression longWord(uR"((?<![A-Za-z0-9])(?=[A-Za-z]*[0-9])[A-Za-z0-9]{10,})"_s);
    if (text.contains(mention))
        return true;
    for (const QRegularExpressionMatch& word : longWord.globalMatch(text)) {
        if (looksRandom(word.captured()))
            return true;
    }
    return !secretsByPattern(text).isEmpty();
}
