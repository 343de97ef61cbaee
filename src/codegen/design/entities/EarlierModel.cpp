#include "codegen/design/entities/EarlierModel.h"

#include "codegen/design/entities/DataModel.h"
#include "codegen/design/WithEarlier.h"
#include "codegen/names/NamesOf.h"
#include "codegen/names/Plural.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
constexpr auto retypedSuffix = "Choice"_L1;
constexpr auto formerLabel = " (old)"_L1;

QString nameOf(const EntityDefinition& entity, const FieldDefinition& field)
{
    return entity.name + u'.' + field.name;
}

bool refersTo(const QList<EntityDefinition>& entities, const QString& name)
{
    return std::ranges::any_of(entities, [&](const EntityDefinition& entity) {
        return std::ranges::any_of(entity.fields,
                                   [&](const FieldDefinition& field) { return field.type.entity == name; });
    });
}

/// "Film.year" for "year", if Film is the only one of these entities with such a field.
QString withEntity(const QString& name, const QList<EntityDefinition>& entities)
{
    QStringList owners;
    for (const EntityDefinition& entity : entities) {
        if (const FieldDefinition* field = namesake(entity.fields, name))
            owners << nameOf(entity, *field);
    }
    return owners.size() == 1 ? owners.first() : name;
}

/// Whether a list took the place of a single reference, like "gardeners" for "gardener".
bool isReplacedByList(const FieldDefinition& field, const FieldDefinition& list)
{
    return field.type.kind == Kind::entity && list.type == FieldType{Kind::entityList, field.type.entity} &&
           Identifier::isSame(list.name, pluralize(field.name));
}

/// The name that people see.
QString labelOf(const FieldDefinition& field)
{
    QString label = field.label.isEmpty() ? Identifier::inWords(field.name) : field.label;
    label.front() = label.front().toUpper();
    return label;
}

/// Whether people would see the same name twice, because the other field has a new type for the same thing. If this
/// field is already marked as old, its earlier name counts.
bool isReplacedByNamesake(const FieldDefinition& field, const FieldDefinition& other)
{
    QString label = labelOf(field);
    const bool isMarked = label.endsWith(formerLabel);
    if (isMarked)
        label.chop(formerLabel.size());
    return (isMarked || other.type != field.type) && !Identifier::isSame(other.name, field.name) &&
           Identifier::isSame(labelOf(other), label);
}

/// Marks fields that have been replaced by a new one. If the request gave a field a name of its own, a list next to it
/// doesn't replace it.
void markReplaced(QList<FieldDefinition>& fields, const QList<FieldDefinition>& earlier)
{
    for (const FieldDefinition& other : QList(fields)) {
        for (FieldDefinition& field : fields) {
            const FieldDefinition* earlierField = namesake(earlier, field.name);
            if (!earlierField || field.label.endsWith(formerLabel))
                continue;
            const bool isNew = !namesake(earlier, other.name) || EarlierModel::isFormer(*earlierField, earlier);
            const bool hasSameName = earlierField->label == field.label;
            if (isNew && (isReplacedByNamesake(field, other) || (hasSameName && isReplacedByList(field, other)))) {
                field.label = labelOf(field) + formerLabel;
                field.isRequired = false;
            }
        }
    }
}

/// Renames old fields together with the new ones that replaced them. If a new field is gone, its old one isn't old
/// anymore.
void followReplacements(QList<FieldDefinition>& fields, const QList<FieldDefinition>& earlier)
{
    for (FieldDefinition& field : fields) {
        const FieldDefinition* before = namesake(earlier, field.name);
        if (!before || before->label != field.label || !EarlierModel::isFormer(*before, earlier))
            continue;
        const FieldDefinition* replacement = EarlierModel::retypedVersionOf(*before, earlier);
        const FieldDefinition* now = namesake(fields, replacement->name);
        if (!now)
            field.label.chop(formerLabel.size());
        else if (now->label != replacement->label)
            field.label = labelOf(*now) + formerLabel;
    }
}

/// Whether stored values still look right after the field's type changes. As text, dates look like
/// "2024-12-12T00:00:00" and checkboxes like "1".
bool canDisplayAs(const FieldType& before, const FieldType& now)
{
    if (now.kind == Kind::string)
        return before.kind == Kind::string || before.kind == Kind::number || before.kind == Kind::entity;
    return now == before || (before.kind == Kind::string && (now.kind == Kind::number || now.kind == Kind::date));
}

/// If the new type wouldn't show a field's stored values, the old field keeps its name, and the new one is renamed.
QList<FieldDefinition> withStoredFields(const QList<FieldDefinition>& earlier, const QList<FieldDefinition>& fields,
                                        auto isDropped)
{
    QList<FieldDefinition> all;
    for (FieldDefinition field : fields) {
        const FieldDefinition* earlierField = namesake(earlier, field.name);
        if (!earlierField || canDisplayAs(earlierField->type, field.type)) {
            all << field;
            continue;
        }
        const FieldDefinition* retypedField = nullptr; // added by an earlier request for the same change
        do {
            field.name += retypedSuffix;
            retypedField = namesake(earlier, field.name);
        } while (retypedField && retypedField->type != field.type);
        FieldDefinition oldField = *earlierField;
        if (!retypedField) {
            field.label = labelOf(field.label.isEmpty() ? *earlierField : field);
            oldField.label = field.label + formerLabel;
            oldField.isRequired = field.isRequired = false; // each record has a value in only one of the two fields
        }
        if (!namesake(fields, field.name))
            all << (retypedField ? *retypedField : field);
        if (!isDropped(*earlierField))
            all << oldField;
    }
    return all;
}
} // namespace

QList<EntityDefinition> EarlierModel::missingFields(const QList<EntityDefinition>& earlier,
                                                    const QList<EntityDefinition>& entities)
{
    QList<EntityDefinition> missingFields;
    for (EntityDefinition entity : earlier) {
        if (const auto now = std::ranges::find(entities, entity.name, &EntityDefinition::name); now != entities.end())
            entity.fields.removeIf(
                [names = namesOf(now->fields)](const FieldDefinition& field) { return names.contains(field.name); });
        if (!entity.fields.isEmpty())
            missingFields << entity;
    }
    return missingFields;
}

const FieldDefinition* EarlierModel::retypedVersionOf(const FieldDefinition& field,
                                                      const QList<FieldDefinition>& fields)
{
    const auto isRetyped = [&](const FieldDefinition& other) {
        return isReplacedByList(field, other) || isReplacedByNamesake(field, other) ||
               (other.type != field.type && Identifier::isSame(other.name, field.name + retypedSuffix));
    };
    const auto retyped = std::ranges::find_if(fields, isRetyped);
    return retyped == fields.end() ? nullptr : &*retyped;
}

bool EarlierModel::isFormer(const FieldDefinition& field, const QList<FieldDefinition>& fields)
{
    return field.label.endsWith(formerLabel) && retypedVersionOf(field, fields);
}

QStringList EarlierModel::missingNames(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities)
{
    QStringList names;
    for (const EntityDefinition& entity : missingFields(earlier, entities)) {
        if (!namesOf(entities).contains(entity.name)) {
            names << entity.name;
            continue;
        }
        for (const FieldDefinition& field : entity.fields)
            names << nameOf(entity, field);
    }
    return names;
}

QList<EntityDefinition> EarlierModel::completed(const QList<EntityDefinition>& earlier,
                                                const QList<EntityDefinition>& entities, QStringList dropped)
{
    const auto isListedIn = [](const QStringList& names, const QString& name) {
        return std::ranges::any_of(names, [&](const QString& other) { return Identifier::isSame(other, name); });
    };
    const auto isInUse = [&](const QString& name) {
        const EntityDefinition* entity = namesake(earlier, name);
        return entity && refersTo(entities, entity->name);
    };
    for (QString& name : dropped) {
        if (!namesake(earlier, name) || isInUse(name)) // "boat" may be a field, even if there's an entity Boat
            name = withEntity(name, missingFields(earlier, entities));
    }
    dropped.removeIf(isInUse);
    QList<EntityDefinition> all = withEarlier(
        earlier, entities, [&](const EntityDefinition& entity) { return isListedIn(dropped, entity.name); });
    for (EntityDefinition& entity : all) {
        const auto earlierEntity = std::ranges::find(earlier, entity.name, &EntityDefinition::name);
        if (earlierEntity == earlier.end())
            continue;
        const auto isDropped = [&](const FieldDefinition& field) {
            const QString& target = field.type.entity;
            return isListedIn(dropped, nameOf(entity, field)) || (!target.isEmpty() && isListedIn(dropped, target));
        };
        const auto newEntity = std::ranges::find(entities, entity.name, &EntityDefinition::name);
        const QList<FieldDefinition> fields =
            newEntity == entities.end() ? QList<FieldDefinition>() : newEntity->fields;
        entity.fields =
            withStoredFields(earlierEntity->fields, withEarlier(earlierEntity->fields, fields, isDropped), isDropped);
        markReplaced(entity.fields, earlierEntity->fields);
        followReplacements(entity.fields, earlierEntity->fields);
        // Earlier versions marked old fields with an example of their type.
        static const QRegularExpression example(uR"( \((1|1, 2, …|abc|123|✓|31\.12\.)\)$)"_s);
        for (FieldDefinition& field : entity.fields) {
            if (retypedVersionOf(field, entity.fields))
                field.label.replace(example, formerLabel);
        }
    }
    all.removeIf([](const EntityDefinition& entity) { return entity.fields.isEmpty(); });
    const QStringList availableEntities = namesOf(all) << EntityDefinition::authUser().name;
    for (EntityDefinition& entity : all) {
        for (FieldDefinition& field : entity.fields) {
            if (!field.type.entity.isEmpty() && !availableEntities.contains(field.type.entity))
                field.type = {};
        }
    }
    return all;
}

QList<EntityDefinition> EarlierModel::withOptionalAdditions(const QList<EntityDefinition>& earlier,
                                                            QList<EntityDefinition> entities)
{
    const QList<EntityDefinition> newModel = entities;
    for (EntityDefinition& entity : entities) {
        const EntityDefinition* earlierEntity = namesake(earlier, entity.name);
        if (!earlierEntity || entity.isAuthUserEntity()) // a registration decides what an account needs
            continue;
        const auto hasAlwaysBeenRequired = [&](const FieldDefinition& field) {
            const FieldDefinition* earlierField = namesake(earlierEntity->fields, field.name);
            return earlierField && earlierField->isRequired && earlierField->type == field.type &&
                   DataModel::isRequired(*earlierEntity, *earlierField, earlier) >=
                       DataModel::isRequired(entity, field, newModel);
        };
        for (FieldDefinition& field : entity.fields) {
            if (field.type.kind != Kind::entityList) // lists may always be empty
                field.isRequired = field.isRequired && hasAlwaysBeenRequired(field);
        }
    }
    return entities;
}
