/*
 * Merges a later data model into the one that a project already has, and reports what the later
 * one lacks. `completed` does most of the work: it brings back what wasn't mentioned, gives fields
 * with a changed type a name of their own, and drops references to entities that are gone. It
 * needs two views of the past: `earlierEntities` is what the project shows, while `stored` adds
 * the hidden fields, whose names are still taken. `withOptionalAdditions` then compares which
 * fields were required before and after.
 */
#include "codegen/design/entities/EarlierModel.h"

#include "codegen/design/entities/DataModel.h"
#include "codegen/design/WithEarlier.h"
#include "codegen/names/NamesOf.h"

using namespace Qt::StringLiterals;

namespace {
// The end of the label is the only sign that a field has been replaced. With another text here,
// `isFormer` wouldn't recognize labels that were marked before.
constexpr auto formerLabel = " (old)"_L1;

QString nameOf(const EntityDefinition& entity, const FieldDefinition& field)
{
    return entity.name + u'.' + field.name;
}

/// Whether the name means the entity. Users ask to remove "the films", so models may write Films.
bool isCalled(const EntityDefinition& entity, const QString& name)
{
    // An entity without a label would otherwise match an empty name.
    return !name.isEmpty() && QStringList{entity.name, entity.pluralName, entity.label}.contains(name);
}

/// Whether the list has the field under its name or under the label that people see: Member.phone or Rower.Mobile.
/// Small models write just "phone". That counts only if they also left the field out when they repeated its entity.
bool contains(const QStringList& removed, const EntityDefinition& entity, const FieldDefinition& field, bool isLeftOut)
{
    return std::ranges::any_of(removed, [&](const QString& name) {
        // Member.phone gives the owner Member and the field "phone". A plain "phone" has no owner,
        // so the whole name is taken as the field. Only the first dot separates, so a label may
        // contain dots itself.
        const bool hasOwner = isCalled(entity, name.section(u'.', 0, 0));
        const QString own = hasOwner ? name.section(u'.', 1) : name;
        return (hasOwner || isLeftOut) && (Identifier::isSame(own, field.name) || own == field.shownLabel());
    });
}

/// The field, marked as replaced by a new one.
FieldDefinition former(FieldDefinition field)
{
    // A field can go through here again with each later model, but it gets the mark only once.
    if (!EarlierModel::isFormer(field))
        field.label = field.shownLabel() + formerLabel;
    field.isRequired = false;
    return field;
}

/// The name of this field's version with this type: price, priceNew, or priceNewNew. It's free if there's none yet.
QString versionName(const QList<FieldDefinition>& stored, const FieldDefinition& field)
{
    constexpr auto suffix = "New"_L1;
    QString name = field.name;
    // Goes back to the first version, so that changing a type back finds the field that had it: if
    // `price` is a number and `priceNew` a text, a `priceNew` that becomes a number is called
    // `price` again. A name that just happens to end in "New" stays whole, because no field is
    // stored under the shorter one.
    while (name.endsWith(suffix) && namesake(stored, name.chopped(suffix.size())))
        name.chop(suffix.size());
    // Stops at the first version that has the right type or isn't stored yet. If `price` and
    // `priceNew` are both stored with other types, the result is `priceNewNew`.
    for (const FieldDefinition* version; (version = namesake(stored, name)) && version->type != field.type;)
        name += suffix;
    return name;
}

/// Gives fields that have another type than the stored ones another name. The stored fields stay next to them if
/// they're shown.
QList<FieldDefinition> withStoredTypes(const QList<FieldDefinition>& stored, const QList<FieldDefinition>& fields,
                                       auto isShown)
{
    QList<FieldDefinition> all;
    for (FieldDefinition field : fields) {
        const FieldDefinition* const before = namesake(stored, field.name);
        const bool hasNewType = before && before->type != field.type;
        if (hasNewType) {
            // The model may repeat a field that's already marked as old. The mark must not move on
            // to its replacement.
            field.label = field.shownLabel().remove(formerLabel);
            field.name = versionName(stored, field);
        }
        // The new model may have both a changed `price` and the `priceNew` from last time, and
        // both end up under one name. They're merged, and the label of the changed field wins.
        const auto known = std::ranges::find(all, field.name, &FieldDefinition::name);
        if (known == all.end())
            all << field;
        else if (hasNewType)
            known->label = field.label;
        // `price` comes back right after `priceNew`, with "(old)" in its label, unless the list
        // already has a field with that name.
        if (hasNewType && isShown(*before) && !namesake(all, before->name))
            all << former(*before);
    }
    return all;
}
} // namespace

// Hidden fields of an entity that's still shown are appended to it, and entities that are hidden
// completely are added at the end.
QList<EntityDefinition> EarlierModel::stored(const CodeGenerationRequest& request)
{
    QList<EntityDefinition> all = request.earlierEntities;
    for (const EntityDefinition& hidden : request.hiddenEntities) {
        const auto shown = std::ranges::find(all, hidden.name, &EntityDefinition::name);
        if (shown == all.end())
            all << hidden;
        else
            shown->fields << hidden.fields;
    }
    return all;
}

// Compares names only, so a field with another type isn't missing. An entity that the new model
// lacks comes back with all its fields, and one that lacks nothing is left out.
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

bool EarlierModel::isFormer(const FieldDefinition& field)
{
    return field.label.endsWith(formerLabel);
}

QStringList EarlierModel::missingNames(const QList<EntityDefinition>& earlier, const QList<EntityDefinition>& entities)
{
    QStringList names;
    for (const EntityDefinition& entity : missingFields(earlier, entities)) {
        // An entity that's gone completely is listed once, not field by field.
        if (!namesOf(entities).contains(entity.name)) {
            names << entity.name;
            continue;
        }
        for (const FieldDefinition& field : entity.fields)
            names << nameOf(entity, field);
    }
    return names;
}

QList<EntityDefinition> EarlierModel::completed(const CodeGenerationRequest& request,
                                                const QList<EntityDefinition>& entities, const QStringList& removed)
{
    const QList<EntityDefinition>& earlier = request.earlierEntities;
    const QList<EntityDefinition> storedEntities = stored(request);
    QList<EntityDefinition> all = withEarlier(earlier, entities, [&](const EntityDefinition& entity) {
        return !DataModel::refersTo(entities, entity.name) &&
               std::ranges::any_of(removed, std::bind_front(isCalled, entity));
    });
    for (EntityDefinition& entity : all) {
        const EntityDefinition* const storedEntity = namesake(storedEntities, entity.name);
        if (!storedEntity)
            continue;
        const EntityDefinition* const before = namesake(earlier, entity.name);
        const EntityDefinition* const now = namesake(entities, entity.name);
        const QList<FieldDefinition> fieldsBefore = before ? before->fields : QList<FieldDefinition>();
        const auto isRemoved = [&](const FieldDefinition& field) {
            // If the new model doesn't mention the entity at all, `now` is null and nothing counts
            // as left out. A plain "phone" then can't remove the field from an entity that was
            // merely skipped.
            return contains(removed, entity, field, now && !namesake(now->fields, field.name));
        };
        // Looks at the earlier model, not at all stored fields, so a hidden field whose name is
        // used again with another type doesn't reappear as an old one.
        const auto isShown = [&](const FieldDefinition& field) {
            return namesake(fieldsBefore, field.name) && !isRemoved(field);
        };
        const QList<FieldDefinition> fields =
            withEarlier(fieldsBefore, now ? now->fields : QList<FieldDefinition>(), isRemoved);
        // Types are compared with everything stored, including hidden fields, because their values
        // still exist under these names.
        entity.fields = withStoredTypes(storedEntity->fields, fields, isShown);
    }
    // Each round can cause another: if Tool is removed and a Loan has only a `tool`, Loan goes
    // too, and then the references to Loan have to go. The loop ends with the first round that
    // removes no entity.
    do { // without its references to removed entities, an entity may have no fields left
        QStringList known = namesOf(all);
        // The built-in user may not be in the list yet, but references to it have to survive.
        if (request.includeAuth)
            known << EntityDefinition::authUser().name;
        for (EntityDefinition& entity : all) {
            entity.fields.removeIf([&](const FieldDefinition& field) {
                return !field.type.entity.isEmpty() && !known.contains(field.type.entity);
            });
        }
    } while (all.removeIf([](const EntityDefinition& entity) { return entity.fields.isEmpty(); }) > 0);
    return all;
}

QList<EntityDefinition> EarlierModel::withOptionalAdditions(const QList<EntityDefinition>& earlier,
                                                            QList<EntityDefinition> entities)
{
    // Whether a reference is required depends on other entities as well. The loop below changes
    // their flags, so it compares with this unchanged copy, and the order of the entities doesn't
    // matter.
    const QList<EntityDefinition> newModel = entities;
    for (EntityDefinition& entity : entities) {
        const EntityDefinition* earlierEntity = namesake(earlier, entity.name);
        if (!earlierEntity || entity.isAuthUserEntity()) // a registration decides what an account needs
            continue;
        // The comparison fails only if the field wasn't effectively required before but is now. If
        // Loan and Tool required each other, neither reference was enforced. Once Tool's reference
        // is gone, a Loan's `tool` would be, although stored loans may lack one, so it becomes
        // optional.
        const auto hasAlwaysBeenRequired = [&](const FieldDefinition& field) {
            const FieldDefinition* earlierField = namesake(earlierEntity->fields, field.name);
            return earlierField && earlierField->isRequired &&
                   DataModel::isRequired(*earlierEntity, *earlierField, earlier) >=
                       DataModel::isRequired(entity, field, newModel);
        };
        for (FieldDefinition& field : entity.fields) {
            if (field.type.kind != FieldType::Kind::entityList) // lists may always be empty
                field.isRequired = field.isRequired && hasAlwaysBeenRequired(field);
        }
    }
    return entities;
}
