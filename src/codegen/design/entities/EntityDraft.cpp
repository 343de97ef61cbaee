#include "codegen/design/entities/EntityDraft.h"

#include "codegen/design/entities/LongText.h"
#include "codegen/names/NamesOf.h"
#include "codegen/names/Plural.h"

#include <algorithm>
#include <QSet>

using namespace Qt::StringLiterals;
using Kind = FieldType::Kind;

namespace {
/// `takenNames` has to be in lowercase.
template <typename Named> void removeDuplicateNames(QList<Named>& list, QSet<QString> takenNames)
{
    QList<Named> kept;
    for (const Named& named : std::as_const(list)) {
        if (!named.name.isEmpty() && !takenNames.contains(named.name.toLower()))
            kept << named;
        takenNames << named.name.toLower();
    }
    list = kept;
}

/// Returns "_order_item" for OrderItem. With the underscores, `endsWith` only matches whole words.
QString toSnakeCase(const QString& name)
{
    return u'_' + Identifier::words(name).join(u'_');
}

/// Returns a reference to the entity that the field is named after: "author", "coAuthors". A singular name can only
/// have a role before the entity ("mainAuthor"), because an email address isn't an Address.
FieldType referenceFromName(const QString& field, const QList<EntityDefinition>& entities,
                            const EntityDefinition& owner)
{
    static const QStringList roles =
        u"_assigned _co _current _first _last _lead _main _new _next _old _parent _previous _primary"_s.split(u' ');
    const QString name = toSnakeCase(field);
    const auto hasName = [letters = QString(name).remove(u'_')](QString other) {
        return letters == other.remove(u'_');
    };
    for (const EntityDefinition& entity : entities) {
        if (entity.name == owner.name)
            continue;
        if (hasName(toSnakeCase(entity.name)))
            return {Kind::entity, entity.name};
        if (hasName(toSnakeCase(entity.pluralName)))
            return {Kind::entityList, entity.name};
    }
    for (const EntityDefinition& entity : entities) {
        const QString one = toSnakeCase(entity.name);
        if (name.endsWith(one) && roles.contains(name.chopped(one.size())))
            return {Kind::entity, entity.name};
        if (name.endsWith(toSnakeCase(entity.pluralName)) || name.endsWith(one + u's'))
            return {Kind::entityList, entity.name};
    }
    return {};
}

/// The earlier entity or field that the draft means: the one with its name, or else the one that people know by this
/// name, unless another draft has taken it. Null if the draft is new.
template <typename Named, typename Draft>
const Named* meant(const Draft& draft, const QList<Draft>& drafts, const QList<Named>& earlier)
{
    if (const Named* known = namesake(earlier, draft.name))
        return known;
    const auto word = [](const auto& named) {
        return Identifier::from(named.label.isEmpty() ? named.name : named.label);
    };
    const auto known = std::ranges::find_if(
        earlier, [&](const Named& before) { return Identifier::isSame(word(before), word(draft)); });
    return known == earlier.end() || namesake(drafts, known->name) ? nullptr : &*known;
}

/// The label to store. Empty if it only repeats the name, for example because the user changed it back.
template <typename Draft, typename Definition> QString labelOf(const Draft& draft, const Definition* before)
{
    const QString label = draft.label.simplified();
    if (label.isEmpty())
        return before ? before->label : QString();
    const bool repeatsName = label == Identifier::asLabel(draft.name) || label == Identifier::inWords(draft.name);
    return repeatsName ? QString() : label;
}

/// What the answer may call the entities.
struct EntityNames
{
    QStringList all;
    QHash<QString, QString> stored; ///< the names of earlier entities, by what people or the answer call them

    std::optional<FieldType> typeFrom(const QString& text) const
    {
        std::optional<FieldType> type = FieldType::parse(text, all);
        if (type)
            type->entity = stored.value(type->entity, type->entity);
        return type;
    }
};

void turnNamesIntoIdentifiers(QList<EntityDraft>& drafts)
{
    for (EntityDraft& draft : drafts) {
        draft.name = Identifier::typeFrom(draft.name);
        for (EntityDraft::Field& field : draft.fields) {
            field.name = Identifier::from(field.name);
            if (field.name == u"__proto__") // a JavaScript object would drop its value
                field.name = u"proto"_s;
        }
    }
}

/// An answer that only gives an entity a new label may leave out its fields. In that case, all of them stay.
void useStoredFields(QList<EntityDraft::Field>& fields, const QList<FieldDefinition>& earlier)
{
    if (fields.isEmpty()) {
        for (const FieldDefinition& field : earlier)
            fields << EntityDraft::Field{field.name, {}};
    }
    for (EntityDraft::Field& field : fields) {
        if (const FieldDefinition* before = meant(field, fields, earlier))
            field.name = before->name;
    }
}

/// Gives the drafts of earlier entities the names that the project stores. Returns these names, by what people or the
/// answer call the entities.
QHash<QString, QString> useStoredNames(QList<EntityDraft>& drafts, const QList<EntityDefinition>& earlier)
{
    QHash<QString, QString> storedNames;
    for (const EntityDefinition& before : earlier) {
        if (!before.label.isEmpty())
            storedNames[Identifier::typeFrom(before.label)] = before.name;
    }
    for (EntityDraft& draft : drafts) {
        const EntityDefinition* before = meant(draft, drafts, earlier);
        storedNames.remove(draft.name); // a new entity may have the label of an earlier one
        if (!before)
            continue;
        storedNames[draft.name] = before->name;
        draft.name = before->name;
        useStoredFields(draft.fields, before->fields);
    }
    return storedNames;
}

void removeUnusable(QList<EntityDraft>& drafts)
{
    for (EntityDraft& draft : drafts)
        removeDuplicateNames(draft.fields, {u"id"_s});
    drafts.removeIf([](const EntityDraft& draft) { return draft.fields.isEmpty(); });
    removeDuplicateNames(drafts, {});
}

/// The plural that the draft gives. Otherwise, the earlier one, unless it doesn't fit the new label. If people have
/// renamed the entity, models may still repeat its first plural.
QString pluralOf(const EntityDraft& draft, const QString& label, const EntityDefinition* before,
                 const QString& firstPlural)
{
    const QString given = draft.pluralName.simplified();
    if (before && before->label == label && (given.isEmpty() || given == firstPlural))
        return before->pluralName;
    if (!given.isEmpty())
        return given;
    if (before && label.isEmpty()) // people call it by its first name again
        return firstPlural;
    return pluralize(label.isEmpty() ? draft.name : label);
}

/// The entity with its label and plurals, but still without fields.
EntityDefinition withoutFields(const EntityDraft& draft, const EntityDefinition* before)
{
    const QString label = labelOf(draft, before);
    QString firstPlural = draft.firstPlural;
    if (before)
        firstPlural = before->firstPlural.isEmpty() ? before->pluralName : before->firstPlural;
    const QString plural = pluralOf(draft, label, before, firstPlural);
    return {draft.name, plural, {}, label, firstPlural == plural ? QString() : firstPlural};
}

/// The type that the draft gives, or the field's earlier type. If there's neither, guesses it from the name, which may
/// be that of an entity: `reference`.
FieldType typeOf(const EntityDraft::Field& field, const std::optional<FieldType>& given, const FieldDefinition* before,
                 const FieldType& reference)
{
    const FieldType someList = {Kind::entityList}; // just "array"
    if (before && (field.type.isEmpty() || (given == someList && before->type.kind == Kind::entityList)))
        return before->type;
    if (given == someList)
        return reference.kind == Kind::entityList ? reference : FieldType();
    if (given)
        return *given;
    return reference == FieldType() ? FieldType::inferFromFieldName(field.name) : reference;
}

/// The draft's field with its type and what else the draft says. The rest stays as it was `before`. A field that
/// `isAdded` to an earlier entity is optional.
FieldDefinition definitionOf(const EntityDraft::Field& field, const FieldType& type, const FieldDefinition* before,
                             bool isAdded)
{
    const bool isLongText = LongText::isLongText(field.type) || (before && before->isLongText);
    return {.name = field.name,
            .type = type,
            .isRequired = field.isRequired.value_or(before ? before->isRequired : !isAdded),
            .isLongText = type == FieldType() && isLongText,
            .label = labelOf(field, before)};
}
} // namespace

QList<EntityDefinition> EntityDraft::finalize(QList<EntityDraft> drafts, bool withLogins,
                                              const QList<EntityDefinition>& earlier)
{
    turnNamesIntoIdentifiers(drafts);
    EntityNames names{.stored = useStoredNames(drafts, earlier)};
    removeUnusable(drafts);
    names.all = namesOf(drafts) + namesOf(earlier) + names.stored.keys();
    if (withLogins)
        names.all << EntityDefinition::authUser().name;

    QList<EntityDefinition> entities;
    for (const EntityDraft& draft : std::as_const(drafts))
        entities << withoutFields(draft, namesake(earlier, draft.name));
    for (qsizetype i = 0; i < drafts.size(); ++i) {
        const EntityDefinition* before = namesake(earlier, drafts[i].name);
        for (const Field& field : std::as_const(drafts[i].fields)) {
            const FieldDefinition* fieldBefore = before ? namesake(before->fields, field.name) : nullptr;
            const FieldType reference = referenceFromName(field.name, entities, entities[i]);
            const FieldType type = typeOf(field, names.typeFrom(field.type), fieldBefore, reference);
            entities[i].fields << definitionOf(field, type, fieldBefore, before && !fieldBefore);
        }
    }
    LongText::markByName(entities);
    return entities;
}
