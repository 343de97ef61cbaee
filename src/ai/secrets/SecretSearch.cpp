#include "ai/secrets/SecretSearch.h"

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

QList<DetectedSecret> possiblePasswords(const QString& text)
{
    static const QRegularExpression line(uR"((?:^|[\t|]) *(%1) *\r?(?=[\t|]|$))"_s.arg(PasswordPatterns::randomWord()),
                                         QRegularExpression::MultilineOption);
    static const QRegularExpression endOfBase64(uR"([A-Za-z0-9+/]{30}\r?\n$)"_s); // its last line may be short
    QList<DetectedSecret> found;
    for (const QRegularExpressionMatch& match : line.globalMatch(text)) {
        const QString before = text.sliced(std::max<qsizetype>(0, match.capturedStart() - 32),
                                           std::min<qsizetype>(32, match.capturedStart()));
        if (!before.contains(endOfBase64))
            found << DetectedSecret::of(possiblePassword, match.captured(1));
    }
    return found;
}
} // namespace

QList<DetectedSecret> secretsByPattern(const QString& text)
{
    const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
    static const auto* const organization = new SecretScanner(rules ? rules->secretPatterns : SecretPatterns());
    return SecretScanner::shared().scan(text) + passwordTables(text) + organization->scan(text);
}

Task<QList<DetectedSecret>> secretsIn(QString text)
{
    const QMap<AIProvider, QString> keys = co_await Settings::shared().apiKeys();
    QList<DetectedSecret> secrets = secretsByPattern(text) + restOfPrivateKey(text) + possiblePasswords(text);
    for (const auto& [provider, key] : keys.asKeyValueRange()) {
        if (key.size() < minKeyLength || !text.contains(key))
            continue;
        const auto storedKey = DetectedSecret::of(u"%1 API key"_s.arg(info(provider).displayName), key);
        if (std::ranges::find(secrets, storedKey.hash, &DetectedSecret::hash) == secrets.end())
            secrets.append(storedKey);
    }
    co_return secrets;
}
