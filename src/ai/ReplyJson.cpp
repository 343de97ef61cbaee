#include "ai/ReplyJson.h"

#include "ai/LooseJson.h"

#include <QJsonDocument>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Reads everything from the first opening bracket to the last closing one, which has to be a single value.
QJsonValue enclosed(QStringView answer, QChar opening, QChar closing)
{
    const qsizetype first = answer.indexOf(opening);
    const qsizetype last = answer.lastIndexOf(closing);
    if (first < 0 || last < first)
        return {};
    const QList<QJsonValue> values = LooseJson::valuesIn(answer.sliced(first, last - first + 1).toString());
    return values.size() == 1 ? values.first() : QJsonValue();
}
} // namespace

std::optional<QJsonArray> arrayIn(QStringView answer)
{
    const QJsonValue value = enclosed(answer, u'[', u']');
    return value.isArray() ? std::optional(value.toArray()) : std::nullopt;
}

QJsonObject objectIn(QStringView answer)
{
    return enclosed(answer, u'{', u'}').toObject();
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
