#include "generators/web/RecordNaming.h"

#include "codegen/design/entities/DataModel.h"
#include "generators/web/SharedTables.h"
#include "generators/web/WebEntityValues.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
/// What stands for a record: its name or title, else the first two texts that every record has, since "Volkswagen" or
/// "Anna" alone is often shared. An optional title is a person's. Then follow, one by one, the fields that may tell
/// records of the same name apart: a serial number, a wine's year. A `reference` takes the place of a text that may be
/// missing.
QList<QStringList> namingFieldsOf(const EntityDefinition& entity, const QStringList& reference = {})
{
    QStringList texts, required, longTexts, requiredDays, lines, numbers, days;
    for (const FieldDefinition& field : entity.fields) {
        if (isPassword(field))
            continue;
        if (field.type.kind == Kind::string) {
            texts << field.name;
            if (!field.isLongText)
                lines << field.name;
            if (field.isRequired)
                (field.isLongText ? longTexts : required) << field.name;
        } else if (field.type.kind == Kind::number) {
            numbers << field.name;
        } else if (field.type.kind == Kind::date) {
            days << field.name;
            if (field.isRequired)
                requiredDays << field.name;
        }
    }
    const auto called = [](const QString& name, const QStringList& fields) {
        return fields.filter(QRegularExpression(u'^' + name + u'$', QRegularExpression::CaseInsensitiveOption));
    };
    const QStringList choices[] = {called(u"name"_s, texts), called(u"title"_s, required), required.mid(0, 2),
                                   longTexts.mid(0, 1),      requiredDays.mid(0, 1),       reference,
                                   texts.mid(0, 1)};
    const auto first = std::ranges::find_if(choices, [](const QStringList& fields) { return !fields.isEmpty(); });
    if (first == std::end(choices))
        return {};
    QList<QStringList> groups = {*first};
    if (required.size() > 1 && !required.contains(first->first())) // who has no such name has a first and a last one
        groups << required.mid(0, 2);
    for (const QString& field : lines + numbers + days) {
        if (!groups.first().contains(field) && !groups.value(1).contains(field))
            groups << QStringList{field};
    }
    return groups;
}

/// Whether its records show only in a list of the one that they belong to, as an order's items do.
bool isPart(const EntityDefinition& entity, const QList<EntityDefinition>& entities)
{
    bool isListed = false;
    for (const EntityDefinition& owner : entities) {
        for (const FieldDefinition& field : owner.fields) {
            if (field.type.entity != entity.name)
                continue;
            const FieldDefinition* otherSide = DataModel::otherSideOf(owner, field, entities);
            if (!otherSide || otherSide->type.kind != Kind::entity)
                return false;
            isListed = true;
        }
    }
    return isListed;
}

bool isMoney(const FieldDefinition& field)
{
    static const QRegularExpression words = SharedTables::money().words;
    return field.type.kind == Kind::number && wordsOf(field.name).toLower().contains(words);
}

/// A part's name also tells how much of it there is, or when: the first field that isn't in its name yet and no price,
/// with the unit behind a number. They stand as people enter them, but for the `reference`, which lends the name:
/// "Flour 500 g". Two recipes may need that much.
QList<QStringList> withAmount(const QList<QStringList>& groups, const EntityDefinition& part,
                              const QStringList& reference)
{
    if (groups.isEmpty())
        return groups;
    const QStringList called = groups.first();
    static const QRegularExpression ownName(u"^(name|title)$"_s, QRegularExpression::CaseInsensitiveOption);
    QStringList name = called.first().contains(ownName) ? QStringList() : reference;
    bool hasAmount = false, isBehindNumber = false;
    for (const FieldDefinition& field : part.fields) {
        const bool isUnit = isBehindNumber && field.type.kind == Kind::string && !field.isLongText;
        const bool isCalled = called.contains(field.name);
        const bool isAmount = !hasAmount && !isCalled && !isMoney(field) && groups.contains(QStringList{field.name});
        if (!name.contains(field.name) && (isCalled || isAmount || isUnit))
            name << field.name;
        hasAmount |= isAmount;
        isBehindNumber = isAmount && field.type.kind == Kind::number;
    }
    return {name, {}};
}

/// What may lend a record its name, as its dish does to an order's item. Its order can't, whose items would all have
/// one name.
const FieldDefinition* lendingFieldOf(const EntityDefinition& entity, const QList<EntityDefinition>& entities)
{
    const auto canLend = [&](const FieldDefinition& field) {
        const auto target = std::ranges::find(entities, field.type.entity, &EntityDefinition::name);
        if (field.type.kind != Kind::entity || target == entities.end() || namingFieldsOf(*target).isEmpty())
            return false;
        return std::ranges::none_of(target->fields, [&](const FieldDefinition& list) {
            const FieldDefinition* otherSide = DataModel::otherSideOf(*target, list, entities);
            return list.type.entity == entity.name && otherSide && otherSide->name == field.name;
        });
    };
    const auto field = std::ranges::find_if(entity.fields, canLend);
    return field == entity.fields.end() ? nullptr : &*field;
}
} // namespace

RecordNaming RecordNaming::of(const EntityDefinition& entity, const QList<EntityDefinition>& entities)
{
    const FieldDefinition* lender = lendingFieldOf(entity, entities);
    const QStringList reference = lender ? QStringList{lender->name} : QStringList();
    QList<QStringList> fields = namingFieldsOf(entity, reference);
    if (isPart(entity, entities))
        fields = withAmount(fields, entity, reference);
    const bool hasLentName = lender && fields.first().first() == lender->name;
    return {fields, hasLentName ? lender->type.entity : QString()};
}
