#include "codegen/design/entities/DataModel.h"

#include "base/Log.h"
#include "codegen/names/Identifier.h"

#include <algorithm>
#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
/// A board sorts its cards by their status, and shows their titles.
void addKanbanFields(QList<EntityDefinition>& entities)
{
    const auto task = std::ranges::find_if(
        entities, [](const EntityDefinition& entity) { return entity.name.contains(u"task", Qt::CaseInsensitive); });
    QList<FieldDefinition>& fields = (task == entities.end() ? entities.first() : *task).fields;
    const auto addUnlessAny = [&](const QStringList& names) {
        if (std::ranges::none_of(
                fields, [&](const FieldDefinition& field) { return names.contains(field.name, Qt::CaseInsensitive); }))
            fields << FieldDefinition{.name = names.first(), .requiredByTemplate = true};
    };
    addUnlessAny({u"status"_s});
    addUnlessAny({u"title"_s, u"taskTitle"_s, u"name"_s});
}

/// Whatever the letter case, and with or without "_".
bool isCalled(const QString& name, const QString& other)
{
    return QString(name).remove(u'_').compare(other, Qt::CaseInsensitive) == 0;
}

/// Whether they differ in their endings alone, as the plurals of most languages do: Loan and `loans`, but also Ausfahrt
/// and `ausfahrten`, Buch and `bücher`, Wizyta and `wizyty`.
bool differInEnding(const QString& name, const QString& other)
{
    const auto letters = [](const QString& text) {
        return text.normalized(QString::NormalizationForm_KD).toLower().removeIf([](QChar character) {
            return character.isMark() || character == u'_';
        });
    };
    const QString one = letters(name), many = letters(other);
    const auto [endOfOne, endOfMany] = std::ranges::mismatch(one, many);
    return endOfOne - one.begin() >= 3 && one.end() - endOfOne <= 2 && many.end() - endOfMany <= 3;
}

/// Whether the field refers to the entity and is named just like it: `tool`, or `tools` for a list.
bool isNamedAfter(const EntityDefinition& entity, const FieldDefinition& field)
{
    if (field.type.entity != entity.name)
        return false;
    if (field.type.kind == FieldType::Kind::entity)
        return isCalled(field.name, entity.name);
    return isCalled(field.name, entity.pluralName) || differInEnding(entity.name, field.name);
}

EntityDefinition asAuthUser(const EntityDefinition& own)
{
    EntityDefinition user = EntityDefinition::authUser();
    for (FieldDefinition field : own.fields) {
        field.isRequired = false;
        const auto isSame = [&](const FieldDefinition& other) { return isCalled(field.name, other.name); };
        if (!isCalled(field.name, u"password"_s) && std::ranges::none_of(EntityDefinition::authUser().fields, isSame))
            user.fields << field;
    }
    return user;
}

void redirectReferences(QList<EntityDefinition>& entities, const QString& from, const QString& to)
{
    for (EntityDefinition& entity : entities) {
        for (FieldDefinition& field : entity.fields) {
            if (field.type.entity == from)
                field.type.entity = to;
        }
    }
}
} // namespace

QList<EntityDefinition>
DataModel::parseEntitiesFromRequirements(const QString& reply, std::optional<WebTemplate> webTemplate, bool withLogins)
{
    QList<EntityDefinition> entities = EntityDefinition::parseFromJSON(reply, withLogins);
    if (entities.isEmpty())
        entities = EntityDefinition::parseFromText(reply, withLogins);
    logLine(u"📊 [Quorin] Parsed %1 entities from requirements"_s.arg(entities.size()));
    if (webTemplate == WebTemplate::taskKanban && !entities.isEmpty())
        addKanbanFields(entities);
    return entities;
}

QList<EntityDefinition> DataModel::withAuthUser(QList<EntityDefinition> entities)
{
    entities = withAuthRenamed(std::move(entities));
    const EntityDefinition& user = EntityDefinition::authUser();
    // An entity Users would share its routes with the accounts.
    for (const QString& name : {user.name, user.pluralName}) {
        const auto own =
            std::ranges::find_if(entities, [&](const EntityDefinition& entity) { return isCalled(entity.name, name); });
        if (own == entities.end())
            continue;
        redirectReferences(entities, std::exchange(*own, asAuthUser(*own)).name, user.name);
        return entities;
    }
    return entities << user;
}

QList<EntityDefinition> DataModel::withAuthRenamed(QList<EntityDefinition> entities)
{
    const auto hasName = [](const QString& name) {
        return [name](const EntityDefinition& entity) { return entity.name.compare(name, Qt::CaseInsensitive) == 0; };
    };
    const auto auth = std::ranges::find_if(entities, hasName(u"Auth"_s));
    if (auth == entities.end())
        return entities;
    QString name = auth->name;
    while (std::ranges::any_of(entities, hasName(name)))
        name += u"Record"_s;
    redirectReferences(entities, std::exchange(auth->name, name), name);
    return entities;
}

QList<EntityDefinition> DataModel::withoutMirroredLists(QList<EntityDefinition> entities)
{
    for (EntityDefinition& owner : entities) {
        const auto isList = [](const FieldDefinition& field) { return field.type.kind == FieldType::Kind::entityList; };
        const auto isMirrored = [&](const FieldDefinition& field) {
            const auto target = std::ranges::find(entities, field.type.entity, &EntityDefinition::name);
            if (target == entities.end() || !isList(field))
                return false;
            const auto leadsBack = [&](const FieldDefinition& back) {
                return isList(back) && isNamedAfter(owner, back);
            };
            return otherSideOf(owner, field, *target) || (&*target != &owner && isNamedAfter(*target, field) &&
                                                          std::ranges::any_of(target->fields, leadsBack));
        };
        EntityDefinition shorter = owner;
        shorter.fields.removeIf(isMirrored);
        if (!shorter.fields.isEmpty()) // an entity has a field
            owner = shorter;
    }
    return entities;
}

QString DataModel::scope(const QList<EntityDefinition>& entities)
{
    if (entities.isEmpty())
        return {};
    QStringList kept;
    for (const EntityDefinition& entity : entities)
        kept << Identifier::words(entity.pluralName).join(u' ');
    return qtTrId("codeGen.scope").arg(QLocale(QLocale::English).createSeparatedList(kept));
}

const FieldDefinition* DataModel::otherSideOf(const EntityDefinition& owner, const FieldDefinition& list,
                                              const EntityDefinition& target)
{
    if (list.type.kind != FieldType::Kind::entityList || !isNamedAfter(target, list))
        return nullptr;
    QList<const FieldDefinition*> references;
    for (const FieldDefinition& field : target.fields) {
        if (field.type == FieldType{FieldType::Kind::entity, owner.name})
            references << &field;
    }
    const auto namesake = std::ranges::find_if(
        references, [&](const FieldDefinition* reference) { return isNamedAfter(owner, *reference); });
    if (namesake != references.end())
        return *namesake;
    return references.size() == 1 ? references.first() : nullptr;
}

QString DataModel::designText(const QList<EntityDefinition>& entities, QString (FieldType::*type)() const)
{
    QStringList lines = {u"DATA MODELS:"_s};
    for (const EntityDefinition& entity : entities) {
        lines << u"- %1:"_s.arg(entity.name);
        for (const FieldDefinition& field : entity.fields)
            lines << u"  - %1 (%2)"_s.arg(field.name, (field.type.*type)());
    }
    return lines.join(u'\n');
}
