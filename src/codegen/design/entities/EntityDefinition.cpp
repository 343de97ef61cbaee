#include "codegen/design/entities/EntityDefinition.h"

#include "base/Json.h"
#include "codegen/design/entities/EntityDraft.h"
#include "codegen/names/Identifier.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
QList<QJsonObject> objectsIn(const QJsonValue& value)
{
    const QJsonArray array = value.toArray();
    QList<QJsonObject> objects;
    for (const QJsonValue& element : array) {
        if (!element.isObject())
            return {};
        objects << element.toObject();
    }
    return objects;
}

QList<EntityDraft::Field> fieldsIn(const QJsonValue& value)
{
    QList<EntityDraft::Field> fields;
    for (const QJsonObject& object : objectsIn(value)) {
        if (!object["type"_L1].isString())
            continue;
        const QJsonValue required = object["required"_L1];
        fields << EntityDraft::Field{object["name"_L1].toString(), object["type"_L1].toString(),
                                     required.isDouble() ? required.toInt() != 0 : required.toBool(true)};
    }
    return fields;
}

/// "_order_item" for OrderItem, so that a name ends with another only at the beginning of a word.
QString spelled(const QString& name)
{
    return u'_' + Identifier::words(name).join(u'_');
}

/// What a field can be called to mean an entity.
struct Target
{
    QString name;
    QString one = spelled(name);
    QString many;
};

/// The entity that the field of `owner` names, alone or at its end: "author", "coAuthors".
FieldType referenceOf(const FieldDefinition& field, QList<Target> targets, const QString& owner)
{
    const bool isList = field.type.kind == Kind::entityList;
    const QString name = spelled(field.name);
    const auto isCalled = [letters = QString(name).remove(u'_')](QString other) {
        return letters == other.remove(u'_');
    };
    for (const Target& target : std::as_const(targets)) {
        if (!isList && isCalled(target.one))
            return {Kind::entity, target.name};
    }
    for (const Target& target : std::as_const(targets)) {
        if (isCalled(target.many))
            return {Kind::entityList, target.name};
    }
    targets.removeIf([&](const Target& target) { return target.name == owner; });
    for (const Target& other : std::as_const(targets)) {
        if (name.endsWith(other.many) || name.endsWith(other.one + u's'))
            return {Kind::entityList, other.name};
        if (!isList && name.endsWith(other.one))
            return {Kind::entity, other.name};
    }
    return isList && !targets.isEmpty() ? FieldType{Kind::entityList, targets.first().name} : FieldType{};
}
} // namespace

const EntityDefinition& EntityDefinition::authUser()
{
    static const EntityDefinition user{u"User"_s,
                                       u"Users"_s,
                                       {{.name = u"email"_s, .maxLength = 255},
                                        {.name = u"username"_s, .maxLength = 100},
                                        {u"passwordHash"_s},
                                        {.name = u"role"_s, .maxLength = 20},
                                        {u"refreshToken"_s, {}, false},
                                        {u"resetToken"_s, {}, false},
                                        {u"resetTokenExpiry"_s, {Kind::date}, false},
                                        {u"createdAt"_s, {Kind::date}, false},
                                        {u"updatedAt"_s, {Kind::date}, false}}};
    return user;
}

bool EntityDefinition::isAuthUserEntity() const
{
    return name == u"User" && std::ranges::count(fields, u"passwordHash"_s, &FieldDefinition::name) > 0;
}

QList<EntityDefinition> EntityDefinition::listFrom(const QJsonArray& array, bool withLogins)
{
    QList<EntityDraft> drafts;
    for (const QJsonObject& object : objectsIn(array))
        drafts << EntityDraft{object["name"_L1].toString(), object["pluralName"_L1].toString(),
                              fieldsIn(object["fields"_L1])};
    QList<EntityDefinition> entities = EntityDraft::settle(drafts, withLogins);

    QList<Target> targets;
    for (const EntityDefinition& entity : std::as_const(entities))
        targets << Target{.name = entity.name, .many = spelled(entity.pluralName)};
    for (EntityDefinition& entity : entities) {
        for (FieldDefinition& field : entity.fields) {
            if (field.type == FieldType{Kind::string} || field.type == FieldType{Kind::entityList})
                field.type = referenceOf(field, targets, entity.name);
        }
    }
    return entities;
}

QList<EntityDefinition> EntityDefinition::parseFromJSON(const QString& reply, bool withLogins)
{
    const qsizetype begin = reply.indexOf(u'{');
    const qsizetype end = reply.lastIndexOf(u'}') + 1;
    if (begin < 0 || end < begin)
        return {};
    try {
        return listFrom(Json::parseObject(reply.sliced(begin, end - begin).toUtf8()).value("entities"_L1).toArray(),
                        withLogins);
    } catch (const JsonError&) {
        return {};
    }
}
