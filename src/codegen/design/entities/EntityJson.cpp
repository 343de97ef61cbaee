#include "codegen/design/entities/EntityJson.h"

#include "ai/LooseJson.h"

#include <QJsonObject>

using namespace Qt::StringLiterals;

namespace {
/// The value of the first key that the object has. Undefined if there's none.
QJsonValue firstOf(const QJsonObject& object, QStringView keys)
{
    for (const QStringView key : keys.split(u' ')) {
        for (auto value = object.begin(); value != object.end(); ++value) {
            if (value.key().compare(key, Qt::CaseInsensitive) == 0)
                return *value;
        }
    }
    return QJsonValue::Undefined;
}

/// The elements of a list, each with its name. In an object, the keys are the names: {"title": {"type": "string"}}.
QJsonArray withNames(const QJsonValue& list, const QString& valueKey)
{
    if (list.isArray())
        return list.toArray();
    QJsonArray elements;
    const QJsonObject object = list.toObject();
    for (auto value = object.begin(); value != object.end(); ++value) {
        QJsonObject element = value->isObject() ? value->toObject() : QJsonObject{{valueKey, *value}};
        if (!element.contains(u"name"))
            element[u"name"] = value.key();
        elements << element;
    }
    return elements;
}

/// Whether the field is required. Undefined if the field doesn't say.
QJsonValue isRequired(const QJsonObject& field)
{
    const QJsonValue required = firstOf(field, u"required isRequired");
    if (required.isString())
        return required.toString().compare(u"false", Qt::CaseInsensitive) != 0;
    if (!required.isUndefined())
        return required.toVariant().toBool();
    const QJsonValue optional = firstOf(field, u"optional nullable isOptional");
    return optional.isUndefined() ? optional : QJsonValue(!optional.toBool());
}

QJsonObject fieldFrom(const QJsonValue& value)
{
    const QJsonObject field = value.toObject();
    const QJsonValue type = firstOf(field, u"type dataType fieldType");
    return {{u"name"_s, firstOf(field, u"name field fieldName")},
            {u"type"_s, (type.isArray() ? type[0] : type).toString()},
            {u"required"_s, isRequired(field)},
            {u"label"_s, firstOf(field, u"label")}};
}

/// The entity that the value describes. Empty if it isn't one.
QJsonObject entityFrom(const QJsonValue& value)
{
    const QJsonObject entity = value.toObject();
    QJsonArray fields;
    for (const QJsonValue& field : withNames(firstOf(entity, u"fields attributes properties columns"), u"type"_s)) {
        if (field.isObject())
            fields << fieldFrom(field);
    }
    const QJsonValue name = firstOf(entity, u"name entity entityName");
    const QJsonValue label = firstOf(entity, u"label"); // a new label for a known entity may come without fields
    if ((fields.isEmpty() && label.isUndefined()) || !name.isString())
        return {};
    return {{u"name"_s, name},
            {u"pluralName"_s, firstOf(entity, u"pluralName plural")},
            {u"fields"_s, fields},
            {u"label"_s, label}};
}

QJsonArray entitiesFrom(const QJsonValue& value)
{
    const QJsonValue list =
        value.isArray() ? value : firstOf(value.toObject(), u"entities models dataModels dataModel");
    if (list.isObject() && list.toObject().contains(u"entities"))
        return entitiesFrom(list);
    QJsonArray entities;
    for (const QJsonValue& described : withNames(list, u"fields"_s)) {
        if (const QJsonObject entity = entityFrom(described); !entity.isEmpty())
            entities << entity;
    }
    return entities;
}
} // namespace

QJsonArray EntityJson::entitiesIn(const QString& reply)
{
    QJsonArray last;
    QJsonArray single; // entities that each have a JSON block of their own
    for (const QJsonValue& value : LooseJson::valuesIn(reply)) {
        if (const QJsonArray entities = entitiesFrom(value); !entities.isEmpty())
            last = entities;
        else if (const QJsonObject entity = entityFrom(value); !entity.isEmpty())
            single << entity;
    }
    return last.isEmpty() ? single : last;
}
