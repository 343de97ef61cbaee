#include "ai/secrets/DetectedSecret.h"

#include "base/text/Text.h"

#include <QCryptographicHash>
#include <QUuid>

using namespace Qt::StringLiterals;

DetectedSecret DetectedSecret::of(const QString& type, const QString& secret)
{
    // Salted, so that a short password can't be guessed from what is left in memory.
    static const QByteArray salt = QUuid::createUuid().toRfc4122();
    return {type, QCryptographicHash::hash(salt + secret.toUtf8(), QCryptographicHash::Sha256),
            firstCharacters(secret, std::min<qsizetype>(4, characterCount(secret) / 4)) + u"••••"_s};
}
