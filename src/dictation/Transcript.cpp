#include "dictation/Transcript.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
QString comparable(QString text, Transcript::Source source)
{
    static const QRegularExpression betweenWords(uR"((?:[\s,;:"“”„«»…–—-]|\.{3})+)"_s);
    return source == Transcript::Source::typed ? text : text.replace(betweenWords, u" "_s).replace(u'’', u'\'');
}
} // namespace

bool Transcript::contains(QStringView phrase) const
{
    return comparable(text, source).contains(comparable(phrase.toString(), source), Qt::CaseInsensitive);
}

bool Transcript::startsWith(QStringView phrase) const
{
    return comparable(text, source).trimmed().startsWith(comparable(phrase.toString(), source), Qt::CaseInsensitive);
}

QString Transcript::firstSentence() const
{
    // Not the dots of "Dr. Lee", "John F. Kennedy", "5 p.m. Monday", "3.5" or "well... no".
    static const QRegularExpression end(
        uR"((?:[!?]|(?<!\bMr|\bMrs|\bMs|\bDr|\bProf|\bSt|\bvs|\b[A-HJ-Z]|\.\p{L}|\.)\.)(?=["”]?\s+[^\s\p{Ll}]))"_s,
        QRegularExpression::UseUnicodePropertiesOption);
    const QRegularExpressionMatch match = end.match(text);
    return (match.hasMatch() ? text.left(match.capturedEnd()) : text).trimmed();
}
