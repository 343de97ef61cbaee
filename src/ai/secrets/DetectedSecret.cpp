#include "ai/secrets/DetectedSecret.h"

#include "base/text/Text.h"

#include <QCryptographicHash>
#include <QUuid>

using namespace Qt::StringLiterals;

namespace {
/// Shows the end as well, because keys of the same kind begin alike. Passwords are short, so shows less of them.
QString masked(const QString& secret)
{
    const qsizetype count = characterCount(secret);
    const qsizetype endLength = std::clamp<qsizetype>(count / 8, 1, 4);
    return firstCharacters(secret, std::min<qsizetype>(4, count / 4)) + u"••••"_s +
           secret.sliced(characterBoundaries(secret, count - endLength).last());
}
} // namespace

DetectedSecret DetectedSecret::of(const QString& type, const QString& secret)
{
    // The hash is salted, so that nobody can guess a short password from what is left in memory.
    static const QByteArray salt = QUuid::createUuid().toRfc4122();
    return {type, QCryptographicHash::hash(salt + secret.toUtf8(), QCryptographicHash::Sha256), ::masked(secret)};
}
