/*
 * Converts single JSON values by way of a list with one element: `parse` adds the brackets and
 * takes the element out, and `compact` does the reverse. `parseObject` and `pretty` build on these
 * two.
 */
#include "base/Json.h"

#include <QJsonArray>
#include <QJsonDocument>

using namespace Qt::StringLiterals;

QJsonValue Json::parse(const QByteArray& text)
{
    // QJsonDocument only accepts objects and lists at the top level, so this puts the text into a list.
    const QByteArrayView byteOrderMark = "\xEF\xBB\xBF";
    const qsizetype start = text.startsWith(byteOrderMark) ? byteOrderMark.size() : 0;
    QJsonParseError error;
    const QByteArray list = '[' + text.sliced(start) + ']';
    // The added bracket is on the first line, so line numbers counted in `list` also hold for
    // `text`.
    const QJsonArray values = QJsonDocument::fromJson(list, &error).array();
    if (error.error != QJsonParseError::NoError)
        throw JsonError(u"Invalid JSON near line %1 (%2). Check its commas, quotation marks, and brackets"_s
                            .arg(list.left(error.offset).count('\n') + 1)
                            .arg(error.errorString()));
    // Empty text becomes "[]" and "1,2" becomes "[1,2]". Both are valid lists, but neither text is
    // a single value.
    if (values.size() != 1)
        throw JsonError(u"Unsupported JSON value"_s);
    return values.first();
}

QJsonObject Json::parseObject(const QByteArray& text)
{
    const QJsonValue value = parse(text);
    if (!value.isObject())
        throw JsonError(u"Unsupported JSON value: not an object"_s);
    return value.toObject();
}

bool Json::isInteger(const QJsonValue& value)
{
    return value.isDouble() && value.toVariant().typeId() == QMetaType::LongLong;
}

QByteArray Json::compact(const QJsonValue& value)
{
    const QByteArray list = QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact);
    // Cuts off the list's brackets: "[5]" becomes "5".
    return list.sliced(1, list.size() - 2);
}

QByteArray Json::pretty(const QJsonValue& value)
{
    if (value.isObject())
        return QJsonDocument(value.toObject()).toJson();
    if (value.isArray())
        return QJsonDocument(value.toArray()).toJson();
    // Unlike the indented output above, this doesn't end with a line feed.
    return compact(value);
}
