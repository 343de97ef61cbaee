/*
 * Parses the head of an HTTP request and gives access to its headers and JSON body. `fromHead`
 * fills in the method, path, query and headers. The connection then uses `contentLength` to read
 * the body, so `members` is of use only after that.
 */
#include "companion/http/CompanionHTTPRequest.h"

#include "base/Json.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// Returns the value unchanged unless all of it is valid percent encoding of UTF-8 text.
QByteArray percentDecoded(const QByteArray& value)
{
    static const QRegularExpression strayPercent(u"%(?![0-9A-Fa-f]{2})"_s);
    // "a%20b" becomes "a b". "100%" has a stray percent sign and "%FF" isn't UTF-8, so both stay
    // as they are.
    const QByteArray decoded = QByteArray::fromPercentEncoding(value);
    return QString::fromUtf8(value).contains(strayPercent) || !decoded.isValidUtf8() ? value : decoded;
}

QMap<QByteArray, QByteArray> parsedQuery(const QByteArray& text)
{
    QMap<QByteArray, QByteArray> query;
    for (QByteArray piece : text.split('&')) {
        // Leading equals signs are skipped, so "=a=1" is read as "a=1".
        while (piece.startsWith('='))
            piece.remove(0, 1);
        // Splits at the first equals sign: "a=b=c" gives "b=c". If a name is repeated, the last
        // value wins.
        const qsizetype equals = piece.indexOf('=');
        if (equals > 0)
            query.insert(piece.first(equals), percentDecoded(piece.sliced(equals + 1)));
        else if (!piece.isEmpty())
            query.insert(piece, {});
    }
    return query;
}

} // namespace

CompanionHTTPRequest CompanionHTTPRequest::fromHead(const QByteArray& head)
{
    QStringList lines = QString::fromUtf8(head).split("\r\n"_L1);
    const QStringList words = lines.takeFirst().split(u' ', Qt::SkipEmptyParts);
    if (words.size() < 3)
        throw Error(u"bad request line"_s);
    // Only the first question mark separates: "/a?b=1?2" gives the path "/a" and the query
    // "b=1?2".
    CompanionHTTPRequest request{.method = words[0].toUtf8(),
                                 .path = words[1].section(u'?', 0, 0).toUtf8(),
                                 .query = parsedQuery(words[1].section(u'?', 1).toUtf8())};
    for (const QString& line : lines) {
        // Later colons belong to the value, as in "Host: localhost:80". Lines without a colon are
        // ignored.
        if (const qsizetype colon = line.indexOf(u':'); colon >= 0)
            request.headers.insert(line.first(colon).toUtf8().trimmed(), line.sliced(colon + 1).toUtf8().trimmed());
    }
    return request;
}

QByteArray CompanionHTTPRequest::header(QByteArrayView name) const
{
    for (const auto [key, value] : headers.asKeyValueRange()) {
        if (name.compare(key, Qt::CaseInsensitive) == 0)
            return value;
    }
    return {};
}

qint64 CompanionHTTPRequest::contentLength() const
{
    // `toLongLong` returns 0 for text that isn't a number or doesn't fit, and `max` turns negative
    // lengths into 0.
    return std::max(0LL, header("Content-Length").toLongLong());
}

QJsonObject CompanionHTTPRequest::members() const
{
    try {
        return Json::parseObject(body);
    } catch (const JsonError&) {
        return {};
    }
}
