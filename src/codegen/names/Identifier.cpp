#include "codegen/names/Identifier.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString capitalized(QString word)
{
    if (!word.isEmpty())
        word.front() = word.front().toUpper();
    return word;
}
} // namespace

QString Identifier::from(const QString& text)
{
    static const QRegularExpression piece(uR"([\p{L}\p{Nd}_][\p{L}\p{Mn}\p{Mc}\p{Nd}_]*)"_s);
    static const QRegularExpression leadingDigits(uR"(^(\p{Nd}+)(.*))"_s);
    static const QRegularExpression letter(uR"(\p{L})"_s);
    QString name;
    for (const QRegularExpressionMatch& match : piece.globalMatch(text))
        name += name.isEmpty() ? match.captured() : capitalized(match.captured());
    return name.contains(letter) ? name.replace(leadingDigits, u"\\2\\1"_s) : QString();
}

QString Identifier::typeFrom(const QString& text)
{
    return capitalized(from(text));
}

QStringList Identifier::words(const QString& name)
{
    static const QRegularExpression boundary(uR"([_ ]|(?<=[\p{Ll}\p{Nd}])(?=\p{Lu})|(?<=\p{Lu})(?=\p{Lu}\p{Ll}))"_s);
    QStringList words = name.split(boundary, Qt::SkipEmptyParts);
    for (QString& word : words)
        word = word.toLower();
    return words;
}

bool Identifier::isSame(const QString& name, const QString& other)
{
    return QString(name).remove(u'_').compare(QString(other).remove(u'_'), Qt::CaseInsensitive) == 0;
}
