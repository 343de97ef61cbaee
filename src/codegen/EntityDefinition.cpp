/*
 * Builds entities from JSON in two passes. The first reads each entity with its fields, taking a
 * field's type from its declared type or, if that says no more than string, from its name. The
 * second looks at the fields that still don't say what they refer to, and matches their names with
 * the entities. It has to come last, because a field may refer to an entity that stands later in
 * the array.
 */
#include "codegen/EntityDefinition.h"

#include <algorithm>
#include <QJsonObject>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
QList<QJsonObject> objectsIn(const QJsonValue& value)
{
    const QJsonArray array = value.toArray();
    QList<QJsonObject> objects;
    for (const QJsonValue& element : array) {
        // A single element that isn't an object discards the whole array, not just that element.
        if (!element.isObject())
            return {};
        objects << element.toObject();
    }
    return objects;
}

QList<FieldDefinition> fieldsIn(const QJsonValue& value)
{
    QList<FieldDefinition> fields;
    for (const QJsonObject& object : objectsIn(value)) {
        const QString name = object["name"_L1].toString();
        if (name.isEmpty() || !object["type"_L1].isString() || name.compare(u"id", Qt::CaseInsensitive) == 0)
            continue;
        FieldType type = FieldType::parse(object["type"_L1].toString());
        // Unknown types arrive here as strings too. A "createdAt" declared as "string" or "foo"
        // becomes a date.
        if (type.kind == Kind::string)
            type = FieldType::inferFromFieldName(name);
        const QJsonValue required = object["required"_L1];
        // Models may write 0 and 1 for the flag. A missing value, or one that is neither a number
        // nor a boolean, makes the field required.
        fields << FieldDefinition{name, type, required.isDouble() ? required.toInt() != 0 : required.toBool(true)};
    }
    return fields;
}

bool isSame(const QString& a, const QString& b)
{
    return a.compare(b, Qt::CaseInsensitive) == 0;
}

/// The entity that the field of `owner` names, alone or at its end: "author", "coAuthors".
FieldType referenceOf(const FieldDefinition& field, const QList<EntityDefinition>& entities, const QString& owner)
{
    // A field declared as a list never becomes a reference to a single entity, even if its name is
    // singular.
    const bool isList = field.type.kind == Kind::entityList;
    for (const EntityDefinition& entity : entities) {
        if (!isList && isSame(field.name, entity.name))
            return {Kind::entity, entity.name};
    }
    for (const EntityDefinition& entity : entities) {
        if (isSame(field.name, entity.pluralName))
            return {Kind::entityList, entity.name};
    }
    // Only whole names, checked above, may refer to the owner itself. In an entity Task, "tasks"
    // is a list of tasks, but "subtasks" doesn't match Task by its ending.
    QList<EntityDefinition> others = entities;
    others.removeIf([&](const EntityDefinition& entity) { return entity.name == owner; });
    for (const EntityDefinition& other : others) {
        if (field.name.endsWith(other.pluralName, Qt::CaseInsensitive) ||
            field.name.endsWith(other.name + u's', Qt::CaseInsensitive))
            return {Kind::entityList, other.name};
        if (!isList && field.name.endsWith(other.name, Qt::CaseInsensitive))
            return {Kind::entity, other.name};
    }
    // A list that matches no name refers to the first other entity. Without another entity it
    // becomes a string, as does a plain field without a match.
    return isList && !others.isEmpty() ? FieldType{Kind::entityList, others.first().name} : FieldType{};
}

bool namesItsEntity(const FieldType& type)
{
    return type.kind != Kind::string && (type.kind != Kind::entityList || !type.entity.isEmpty());
}
} // namespace

QList<EntityDefinition> EntityDefinition::listFrom(const QJsonArray& array)
{
    QList<EntityDefinition> entities;
    for (const QJsonObject& object : objectsIn(array)) {
        QString name = object["name"_L1].toString();
        const QList<FieldDefinition> fields = fieldsIn(object["fields"_L1]);
        if (name.isEmpty() || fields.isEmpty())
            continue;
        // The name isn't empty here, which front() requires. "task" becomes "Task", and without a
        // plural of its own gets "Tasks".
        name.front() = name.front().toUpper();
        const QString pluralName = object["pluralName"_L1].toString().trimmed();
        entities << EntityDefinition{name, pluralName.isEmpty() ? name + u's' : pluralName, fields};
    }
    const QList<EntityDefinition> known = entities;
    for (EntityDefinition& entity : entities) {
        for (FieldDefinition& field : entity.fields) {
            if (!namesItsEntity(field.type))
                field.type = referenceOf(field, known, entity.name);
        }
    }
    return entities;
}
