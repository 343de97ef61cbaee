/*
 * Converts the fields of a JSON object to Qt types, and gathers lists and nested objects. Any
 * value that doesn't fit ends in `refuse`, which throws, so no method here returns a partly read
 * result.
 */
#include "storage/JsonReader.h"

#include "base/ReferenceDate.h"

QUuid JsonReader::id(QStringView key) const
{
    // Text that can't be parsed gives a null ID, so a UUID of only zeros is refused as well.
    const QUuid id = QUuid::fromString(text(key));
    if (id.isNull())
        refuse(key);
    return id;
}

QDateTime JsonReader::date(QStringView key) const
{
    const QDateTime date = ReferenceDate::date(number(key));
    if (!date.isValid())
        refuse(key);
    return date;
}

QDateTime JsonReader::isoDate(QStringView key) const
{
    const QDateTime date = QDateTime::fromString(text(key), Qt::ISODate);
    // Qt also parses other ISO forms, so the date must give the same text when it's written again.
    // "2026-01-31T10:30:00+01:00" is refused, because it would become "2026-01-31T09:30:00Z".
    if (!date.isValid() || isoText(date) != text(key))
        refuse(key);
    return date;
}

QStringList JsonReader::texts(QStringView key) const
{
    QStringList texts;
    for (const QJsonValue entry : list(key)) {
        // The error names the list, not the position of the entry.
        if (!entry.isString())
            refuse(key);
        texts.append(entry.toString());
    }
    return texts;
}

QMap<QString, QString> JsonReader::textsByName(QStringView key) const
{
    const QJsonObject object = member(key, QJsonValue::Object).toObject();
    const JsonReader members(object);
    QMap<QString, QString> texts;
    // Here, an error names the entry inside the object instead of `key`.
    for (const QString& name : object.keys())
        texts.insert(name, members.text(name));
    return texts;
}

QList<JsonReader> JsonReader::objects(QStringView key) const
{
    QList<JsonReader> objects;
    for (const QJsonValue entry : list(key)) {
        if (!entry.isObject())
            refuse(key);
        objects.append(JsonReader(entry.toObject()));
    }
    return objects;
}

QJsonObject JsonReader::objectOf(const QMap<QString, QString>& texts)
{
    QJsonObject object;
    for (const auto& [name, text] : texts.asKeyValueRange())
        object.insert(name, text);
    return object;
}

void JsonReader::refuse(QStringView key)
{
    throw JsonError(qtTrId("storage.badMember").arg(key));
}

QJsonValue JsonReader::member(QStringView key, QJsonValue::Type type) const
{
    const QJsonValue value = m_object[key];
    // A missing field has the type `Undefined`, so this one comparison covers missing fields as
    // well as wrong types.
    if (value.type() != type)
        refuse(key);
    return value;
}
