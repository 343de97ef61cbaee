#include "ai/ReplyJson.h"

#include <QJsonDocument>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Parses everything from the first opening bracket to the last closing one.
QJsonDocument enclosed(QStringView answer, QChar opening, QChar closing)
{
    const qsizetype first = answer.indexOf(opening);
    const qsizetype last = answer.lastIndexOf(closing);
    if (first < 0 || last < first)
        return {};
    return QJsonDocument::fromJson(answer.sliced(first, last - first + 1).toUtf8());
}
} // namespace

std::optional<QJsonArray> arrayIn(QStringView answer)
{
    const QJsonDocument json = enclosed(answer, u'[', u']');
    return json.isArray() ? std::optional(json.array()) : std::nullopt;
}

QJsonObject objectIn(QStringView answer)
{
    return enclosed(answer, u'{', u'}').object();
}

QList<QJsonObject> flatObjectsIn(const QString& answer)
{
    // Braces inside a string don't end its object.
    static const QRegularExpression flatObject(uR"(\{(?:[^{}"]++|"(?:[^"\\]++|\\.)*+")*+\})"_s,
                                               QRegularExpression::DotMatchesEverythingOption);
    QList<QJsonObject> objects;
    for (const QRegularExpressionMatch& match : flatObject.globalMatch(answer))
        objects.append(QJsonDocument::fromJson(match.captured().toUtf8()).object());
    return objects;
}
