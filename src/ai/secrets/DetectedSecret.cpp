#include "ai/secrets/DetectedSecret.h"

#include "ai/secrets/PasswordPatterns.h"
#include "base/text/Text.h"

#include <QCryptographicHash>
#include <QRegularExpression>
#include <QUuid>

using namespace Qt::StringLiterals;

namespace {
/// Removes the name before a secret, its quotes, and whatever follows it, so that `password = "x"` and `PASSWORD=x,`
/// give the same value.
QString valueIn(const QString& secret)
{
    // Don't mistake other things for a name: an address has two slashes after its colon, and a token that ends with
    // "=…" has digits before that.
    static const QString name =
        uR"([\p{L}_][\p{L}\p{M}_.-]*(?:\\?["'`])?\s*(?:string\s)?(?:[:.?]*=>?|[:,>])(?!//)\s*)"_s;
    static const QString label = // "Your API key is …"
        uR"((?=[\p{L} '’-]*[\s:|])(?:\p{L}++[ '’-]?){2,5}+[\s:|"'`*]*(?=[\w-]{16,}$))"_s;
    static const QRegularExpression introduction(
        uR"(^(?:(?:%1|%2|%3)(?:\\?["'`])*)?(?:(?:basic|bearer)\s+)?(?=\S{4}))"_s.arg(PasswordPatterns::introduction(),
                                                                                     label, name),
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    // "… is the password."
    static const QRegularExpression ending(u"(?: (?:is|as|ist|als) .*|[,;.“”»]+)$"_s);
    return QString(secret).remove(introduction).remove(ending);
}

/// Shows the end as well, because keys of the same kind begin alike. Passwords are short, so shows less of them.
QString masked(const QString& value)
{
    const qsizetype count = characterCount(value);
    const qsizetype endLength = std::clamp<qsizetype>(count / 8, 1, 4);
    return firstCharacters(value, std::min<qsizetype>(4, count / 4)) + u"••••"_s +
           value.sliced(characterBoundaries(value, count - endLength).last());
}
} // namespace

DetectedSecret DetectedSecret::of(const QString& type, const QString& secret)
{
    // The hash is salted, so that nobody can guess a short password from what is left in memory.
    static const QByteArray salt = QUuid::createUuid().toRfc4122();
    const QString value = valueIn(secret);
    return {type, QCryptographicHash::hash(salt + value.toUtf8(), QCryptographicHash::Sha256), ::masked(value)};
}
