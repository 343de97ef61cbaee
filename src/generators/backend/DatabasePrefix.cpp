#include "generators/backend/DatabasePrefix.h"

#include "base/Files.h"
#include "codegen/names/AppIdentifier.h"
#include "generators/backend/java/ApplicationProperties.h"

#include <algorithm>
#include <QCryptographicHash>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// MySQL allows 32 characters for a user, including "_user".
constexpr int longest = 27;

/// The prefix in the database address that an earlier request left for this kind of server, in any language.
QString existingPrefix(const CodeGenerationRequest& request)
{
    static const QMap<DatabaseType, QRegularExpression> addresses = {
        {DatabaseType::mysql, QRegularExpression(uR"(\bmysql(?:\+\w+)?://\S*/(\w+)_db\b)"_s)},
        {DatabaseType::postgres, QRegularExpression(uR"(\bpostgresql://\S*/(\w+)_db\b)"_s)},
        {DatabaseType::mongodb, QRegularExpression(uR"(\bmongodb://\S*/(\w+)_db\b)"_s)}};
    if (request.outputPath.isEmpty() || !addresses.contains(request.databaseType))
        return {};
    const QDir project(request.outputPath);
    const QDir folder(request.appType == AppType::fullStack ? project.filePath(u"backend"_s) : project.path());
    QString settings;
    for (const QString& path : {u".env.example"_s, ApplicationProperties::path})
        settings += QString::fromUtf8(readFileIfPresent(folder.filePath(path)).value_or(QByteArray())) + u'\n';
    return addresses[request.databaseType].match(settings).captured(1);
}

/// Names such as "Склад" and "Книги" would lose all of their letters, so nothing would tell them apart.
bool hasNonLatinLetters(const QString& appName)
{
    return std::ranges::any_of(appName.normalized(QString::NormalizationForm_KD),
                               [](QChar character) { return character > u'~' && character.isLetterOrNumber(); });
}
} // namespace

QString databasePrefix(const CodeGenerationRequest& request)
{
    if (const QString existing = existingPrefix(request); !existing.isEmpty())
        return existing;
    QString prefix = AppIdentifier::packageName(request.appName);
    if (prefix.startsWith(u"pg_")) // PostgreSQL reserves user names like this
        prefix.prepend(u"app_");
    if (prefix.size() > longest || hasNonLatinLetters(request.appName)) {
        const QByteArray hash = QCryptographicHash::hash(request.appName.toUtf8(), QCryptographicHash::Sha256);
        prefix = prefix.left(longest - 7) + u'_' + QString::fromLatin1(hash.toHex().first(6));
    }
    return prefix;
}
