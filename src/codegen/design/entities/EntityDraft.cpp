#include "codegen/design/entities/EntityDraft.h"

#include "codegen/names/Identifier.h"
#include "codegen/names/NamesOf.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// `taken` holds names in lower case.
template <typename Named> void keepFirstOfEachName(QList<Named>& list, QSet<QString> taken)
{
    QList<Named> kept;
    for (const Named& named : std::as_const(list)) {
        if (!named.name.isEmpty() && !taken.contains(named.name.toLower()))
            kept << named;
        taken << named.name.toLower();
    }
    list = kept;
}

FieldDefinition definitionOf(const EntityDraft::Field& field, const QStringList& entities)
{
    const FieldType type = FieldType::parse(field.type, entities);
    return {field.name, type == FieldType() ? FieldType::inferFromFieldName(field.name) : type, field.isRequired};
}
} // namespace

QList<EntityDefinition> EntityDraft::settle(QList<EntityDraft> drafts, bool withLogins)
{
    for (EntityDraft& draft : drafts) {
        draft.name = Identifier::typeFrom(draft.name);
        for (Field& field : draft.fields) {
            field.name = Identifier::from(field.name);
            if (field.name == u"__proto__") // a JavaScript object would drop its value
                field.name = u"proto"_s;
        }
        keepFirstOfEachName(draft.fields, {u"id"_s});
    }
    drafts.removeIf([](const EntityDraft& draft) { return draft.fields.isEmpty(); });
    keepFirstOfEachName(drafts, {});

    QStringList names = namesOf(drafts);
    if (withLogins)
        names << EntityDefinition::authUser().name;
    QList<EntityDefinition> entities;
    for (const EntityDraft& draft : std::as_const(drafts)) {
        const QString plural = draft.pluralName.simplified();
        entities << EntityDefinition{draft.name, plural.isEmpty() ? draft.name + u's' : plural, {}};
        for (const Field& field : draft.fields)
            entities.last().fields << definitionOf(field, names);
    }
    return entities;
}
