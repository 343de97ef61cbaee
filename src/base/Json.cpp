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
    const QJsonArray values = QJsonDocument::fromJson('[' + text.sliced(start) + ']', &error).array();
    if (error.error != QJsonParseError::NoError)
        throw JsonError(u"Unsupported JSON value: %1 at byte %2"_s.arg(error.errorString()).arg(error.offset));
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
    return list.sliced(1, list.size() - 2);
}

QByteArray Json::pretty(const QJsonValue& value)
{
    if (value.isObject())
        return QJsonDocument(value.toObject()).toJson();
    if (value.isArray())
        return QJsonDocument(value.toArray()).toJson();
    return compact(value);
}
