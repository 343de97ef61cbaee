#include "ai/secrets/SecretSearch.h"

#include "ai/secrets/PasswordPatterns.h"
#include "ai/secrets/SecretScanner.h"
#include "base/text/Text.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"

#include <re2/re2.h>

using namespace Qt::StringLiterals;

namespace {
/// A shorter one is a dummy such as "none", and a word of ordinary texts.
constexpr qsizetype shortestKey = 16;

/// One entry for each table, up to a hundred. Apart from the scanner, which counts a place once: a token in a table
/// would hide the rest.
QList<DetectedSecret> passwordTables(const QString& text)
{
    static const auto* const table = new RE2(u"(?:%1)"_s.arg(PasswordPatterns::table()).toStdString());
    const QByteArray bytes = text.toUtf8();
    const re2::StringPiece all(bytes.constData(), size_t(bytes.size()));
    QList<DetectedSecret> tables;
    re2::StringPiece found;
    for (size_t from = 0; tables.size() < 100 && table->Match(all, from, all.size(), RE2::UNANCHORED, &found, 1);
         from = size_t(found.end() - all.begin())) {
        const QString rows = QString::fromUtf8(found.data(), qsizetype(found.size())).trimmed();
        tables.append(DetectedSecret::of(u"Passwords in a table"_s, rows));
        tables.last().masked = firstCharacters(rows.section(u'\n', 0, 0).trimmed(), 60); // its columns are no secret
    }
    return tables;
}
} // namespace

QList<DetectedSecret> secretsByShape(const QString& text)
{
    const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
    static const auto* const organisation = new SecretScanner(rules ? rules->secretPatterns : SecretPatterns());
    return SecretScanner::shared().scan(text) + passwordTables(text) + organisation->scan(text);
}

Task<QList<DetectedSecret>> secretsIn(QString text)
{
    const QMap<AIProvider, QString> keys = co_await Settings::shared().apiKeys();
    QList<DetectedSecret> secrets = secretsByShape(text);
    for (const auto& [provider, key] : keys.asKeyValueRange()) {
        if (key.size() < shortestKey || !text.contains(key))
            continue;
        const auto own = DetectedSecret::of(u"%1 API key"_s.arg(info(provider).displayName), key);
        if (std::ranges::find(secrets, own.hash, &DetectedSecret::hash) == secrets.end())
            secrets.append(own);
    }
    co_return secrets;
}
