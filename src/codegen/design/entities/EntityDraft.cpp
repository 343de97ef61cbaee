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
} // namespace

QList<EntityDefinition> EntityDraft::finalize(QList<EntityDraft> drafts, bool withLogins,
                                              const QList<EntityDefinition>& earlier)
{
    QHash<QString, QString> storedNames; // of earlier entities, by what the reply may call them
    for (const EntityDefinition& before : earlier) {
        if (!before.label.isEmpty())
            storedNames[Identifier::typeFrom(before.label)] = before.name;
    }
    for (EntityDraft& draft : drafts)
        draft.name = Identifier::typeFrom(draft.name);
    for (EntityDraft& draft : drafts) {
        const EntityDefinition* before = meant(draft, drafts, earlier);
        storedNames.remove(draft.name);
        if (before) {
            storedNames[draft.name] = before->name;
            draft.name = before->name;
            if (draft.fields.isEmpty()) {
                for (const FieldDefinition& field : before->fields)
                    draft.fields << Field{field.name, {}};
            }
        }
        for (Field& field : draft.fields) {
            field.name = Identifier::from(field.name);
            if (field.name == u"__proto__") // a JavaScript object would drop its value
                field.name = u"proto"_s;
        }
        for (Field& field : draft.fields) {
            if (const FieldDefinition* fieldBefore = before ? meant(field, draft.fields, before->fields) : nullptr)
                field.name = fieldBefore->name;
        }
        removeDuplicateNames(draft.fields, {u"id"_s});
    }
    drafts.removeIf([](const EntityDraft& draft) { return draft.fields.isEmpty(); });
    removeDuplicateNames(drafts, {});

    QStringList names = namesOf(drafts) + namesOf(earlier) + storedNames.keys();
    if (withLogins)
        names << EntityDefinition::authUser().name;
    QList<EntityDefinition> entities;
    for (const EntityDraft& draft : std::as_const(drafts)) {
        const EntityDefinition* before = namesake(earlier, draft.name);
        const QString label = labelOf(draft, before);
        QString first = draft.firstPlural;
        if (before)
            first = before->firstPlural.isEmpty() ? before->pluralName : before->firstPlural;
        QString plural = draft.pluralName.simplified();
        if (plural.isEmpty() && before && before->label == label)
            plural = before->pluralName;
        else if (plural.isEmpty())
            plural = label.isEmpty() && before ? first : pluralize(label.isEmpty() ? draft.name : label);
        entities << EntityDefinition{draft.name, plural, {}, label, first == plural ? QString() : first};
    }
    // Use the type that the draft gives, or the field's earlier type. If there's neither, guess it from the name.
    for (qsizetype i = 0; i < drafts.size(); ++i) {
        const EntityDefinition* before = namesake(earlier, drafts[i].name);
        for (const Field& field : std::as_const(drafts[i].fields)) {
            const FieldDefinition* fieldBefore = before ? namesake(before->fields, field.name) : nullptr;
            std::optional<FieldType> parsedType = FieldType::parse(field.type, names);
            if (parsedType)
                parsedType->entity = storedNames.value(parsedType->entity, parsedType->entity);
            const bool isSomeList = parsedType == FieldType{Kind::entityList}; // just "array"
            if (fieldBefore && (field.type.isEmpty() || (isSomeList && fieldBefore->type.kind == Kind::entityList)))
                parsedType = fieldBefore->type;
            FieldType type = parsedType.value_or(FieldType());
            if (!parsedType || type == FieldType{Kind::entityList})
                type = referenceFromName(field.name, entities, entities[i]);
            if (!parsedType && type == FieldType())
                type = FieldType::inferFromFieldName(field.name);
            else if (parsedType && parsedType->kind == Kind::entityList && type.kind != Kind::entityList)
                type = {}; // a list of unknown elements
            const bool isLongText =
                type == FieldType() && (LongText::isLongText(field.type) || (fieldBefore && fieldBefore->isLongText));
            const bool wasRequired = !before || (fieldBefore && fieldBefore->isRequired);
            entities[i].fields << FieldDefinition{.name = field.name,
                                                  .type = type,
                                                  .isRequired = field.isRequired.value_or(wasRequired),
                                                  .isLongText = isLongText,
                                                  .label = labelOf(field, fieldBefore)};
        }
    }
    LongText::markByName(entities);
    return entities;
}
