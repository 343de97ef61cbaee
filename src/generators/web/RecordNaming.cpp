#include "generators/web/RecordNaming.h"

#include "codegen/design/entities/DataModel.h"
#include "codegen/names/Identifier.h"
#include "generators/web/SharedTables.h"
#include "generators/web/WebEntityValues.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
bool isMoney(const FieldDefinition& field)
{
    static const QRegularExpression words = SharedTables::money().words;
    return field.type.kind == Kind::number && Identifier::inWords(field.name).toLower().contains(words);
}

/// The fields that name a record: its name or title, otherwise the first two text fields that every record has, because
/// many records share "Volkswagen" or "Anna". (An optional title is a person's, such as "Dr.") After them, one by one,
/// come fields that may distinguish records with the same name, such as a serial number or a wine's year. A `reference`
/// is used before a number that every record has, such as a table's, and that before text fields that may be empty.
QList<QStringList> namingFieldsOf(const EntityDefinition& entity, const QStringList& reference = {})
{
    QStringList texts, required, optional, longTexts, requiredDays, requiredNumbers, numbers, prices, days;
    for (const FieldDefinition& field : entity.fields) {
        if (isPassword(field))
            continue;
        if (field.type.kind == Kind::string) {
            texts << field.name;
            if (!field.isLongText)
                (field.isRequired ? required : optional) << field.name;
            else if (field.isRequired)
                longTexts << field.name;
        } else if (field.type.kind == Kind::number) {
            (isMoney(field) ? prices : field.isRequired ? requiredNumbers : numbers) << field.name;
        } else if (field.type.kind == Kind::date) {
            days << field.name;
            if (field.isRequired)
                requiredDays << field.name;
        }
    }
    const auto called = [](const QString& name, const QStringList& fields) {
        return fields.filter(QRegularExpression(u'^' + name + u'$', QRegularExpression::CaseInsensitiveOption));
    };
    const QStringList choices[] = {
        called(u"name"_s, texts),  called(u"title"_s, required), required.mid(0, 2),
        longTexts.mid(0, 1),       requiredDays.mid(0, 1),       reference,
        requiredNumbers.mid(0, 1), optional.mid(0, 2),           (texts + numbers).mid(0, 1)};
    const auto first = std::ranges::find_if(choices, [](const QStringList& fields) { return !fields.isEmpty(); });
    if (first == std::end(choices))
        return {};
    QList<QStringList> groups = {*first};
    QStringList others = optional + required;
    others.removeIf([&](const QString& field) { return first->contains(field); });
    if (optional.contains(first->first()) && !others.isEmpty()) // a name that was split is empty in new records
        groups << others.mid(0, 2);
    for (const QString& field : required + optional + requiredNumbers + numbers + prices + days) {
        if (!groups.first().contains(field) && !groups.value(1).contains(field))
            groups << QStringList{field};
    }
    return groups;
}

/// Whether the entity's records show up only in a list of the record that they belong to, as the items of an order do.
bool isPart(const EntityDefinition& entity, const QList<EntityDefinition>& entities)
{
    bool hasOwner = false;
    for (const EntityDefinition& owner : entities) {
        for (const FieldDefinition& field : owner.fields) {
            if (field.type.entity != entity.name)
                continue;
            const FieldDefinition* otherSide = DataModel::otherSideOf(owner, field, entities);
            if (!otherSide || otherSide->type.kind != Kind::entity)
                return false;
            hasOwner = true;
        }
    }
    return hasOwner;
}

/// The name of a part also says how much of it there is, or when: "Flour 500 g". So the name includes the first other
/// field that isn't a price and, after a number, the unit. Fields keep the order in which people enter them, except
/// that the `reference` comes first. Two parts may have the same name, because two recipes may need the same amount of
/// flour.
QList<QStringList> withAmount(const QList<QStringList>& groups, const EntityDefinition& part,
                              const QStringList& reference)
{
    if (groups.isEmpty())
        return groups;
    const QStringList called = groups.first();
    static const QRegularExpression ownName(u"^(name|title)$"_s, QRegularExpression::CaseInsensitiveOption);
    QStringList name = called.first().contains(ownName) ? QStringList() : reference;
    bool hasAmount = false, isAfterNumber = false;
    for (const FieldDefinition& field : part.fields) {
        const bool isUnit = isAfterNumber && field.type.kind == Kind::string && !field.isLongText;
        const bool isInName = called.contains(field.name);
        const bool isAmount = !hasAmount && !isInName && !isMoney(field) && groups.contains(QStringList{field.name});
        if (!name.contains(field.name) && (isInName || isAmount || isUnit))
            name << field.name;
        hasAmount |= isAmount;
        isAfterNumber = isAmount && field.type.kind == Kind::number;
    }
    return {name, {}};
}

/// The field whose record can provide the name, such as the dish for an item of an order. The order itself can't,
/// because all of its items would have the same name.
const FieldDefinition* nameSourceOf(const EntityDefinition& entity, const QList<EntityDefinition>& entities)
{
    const auto canProvideName = [&](const FieldDefinition& field) {
        const auto target = std::ranges::find(entities, field.type.entity, &EntityDefinition::name);
        if (field.type.kind != Kind::entity || target == entities.end() || namingFieldsOf(*target).isEmpty())
            return false;
        return std::ranges::none_of(target->fields, [&](const FieldDefinition& list) {
            const FieldDefinition* otherSide = DataModel::otherSideOf(*target, list, entities);
            return list.type.entity == entity.name && otherSide && otherSide->name == field.name;
        });
    };
    const auto field = std::ranges::find_if(entity.fields, canProvideName);
    return field == entity.fields.end() ? nullptr : &*field;
}
} // namespace

RecordNaming RecordNaming::of(EntityDefinition entity, const QList<EntityDefinition>& entities, bool isOnBoard)
{
    if (isOnBoard) { // the columns already show the status, and a task's title is its name even if it's optional
        entity.fields.removeIf([](const FieldDefinition& field) { return field.name == u"status"; });
        for (FieldDefinition& field : entity.fields)
            field.isRequired |= field.name.compare(u"title", Qt::CaseInsensitive) == 0;
    }
    const FieldDefinition* nameSource = nameSourceOf(entity, entities);
    const QStringList reference = nameSource ? QStringList{nameSource->name} : QStringList();
    QList<QStringList> fields = namingFieldsOf(entity, reference);
    if (isPart(entity, entities))
        fields = isOnBoard ? fields.mid(0, 1) << QStringList() : withAmount(fields, entity, reference);
    const bool usesOtherName = nameSource && fields.first().first() == nameSource->name;
    return {fields, usesOtherName ? nameSource->type.entity : QString()};
}
