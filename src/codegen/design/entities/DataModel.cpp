/*
 * Turns a model's reply into a list of entities and reshapes that list for one project. The two
 * parsing functions produce the list. Most of the others take it by value and return a changed
 * copy, so they can be chained and keep no state between calls. Entities refer to each other only
 * by name, through a field's `type.entity`, so whoever renames or removes an entity has to take
 * care of those names too. The helpers at the top compare names loosely across languages, and
 * `otherSideOf` uses them to pair the two sides of a relation.
 */
#include "codegen/design/entities/DataModel.h"

#include "base/Log.h"
#include "codegen/names/NamesOf.h"

#include <algorithm>
#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
/// A board sorts its cards by status and shows their titles, so it needs fields for both.
void addKanbanFields(QList<EntityDefinition>& entities, bool withLogins)
{
    // The name is empty if logins are on and the model holds nothing but accounts. Then no entity
    // is found, and the list stays as it is.
    const auto cards =
        std::ranges::find(entities, DataModel::boardEntity(entities, withLogins), &EntityDefinition::name);
    if (cards == entities.end())
        return;
    QList<FieldDefinition>& fields = cards->fields;
    // Only the first name is ever added. The others just count as already having such a field.
    const auto addUnlessAny = [&](const QStringList& names) {
        if (std::ranges::none_of(
                fields, [&](const FieldDefinition& field) { return names.contains(field.name, Qt::CaseInsensitive); }))
            fields << FieldDefinition{.name = names.first(), .requiredByTemplate = true};
    };
    // The status comes first, and `isName` skips it, so this new text field can't pass for the
    // title.
    addUnlessAny({u"status"_s});
    const auto isName = [](const FieldDefinition& field) { // the field may have a name in the user's language
        return field.isRequired && field.type.kind == FieldType::Kind::string &&
               !QStringList{u"status"_s, u"priority"_s}.contains(field.name, Qt::CaseInsensitive);
    };
    // Any required text field will do as a title, such as `titel`. If there's none, an optional
    // field with one of these names still prevents a second title.
    if (std::ranges::none_of(fields, isName))
        addUnlessAny({u"title"_s, u"taskTitle"_s, u"name"_s});
}

/// Whether two names differ only in their endings, as singular and plural do in most languages: Loan and `loans`,
/// Ausfahrt and `ausfahrten`, Buch and `bücher`, or Wizyta and `wizyty`.
bool differInEnding(const QString& name, const QString& other)
{
    // Decomposition splits ü into u and a combining mark, and the mark is then dropped, so
    // `bücher` is compared as "bucher".
    const auto letters = [](const QString& text) {
        return text.normalized(QString::NormalizationForm_KD).toLower().removeIf([](QChar character) {
            return character.isMark() || character == u'_';
        });
    };
    const QString one = letters(name), many = letters(other);
    // Skips the common beginning and measures what's left. Category and `categories` share
    // "categor", which leaves "y" and "ies": 1 and 3 letters, so they match. The limits differ for
    // the two sides, so the singular has to be the first argument. At least three shared letters
    // are needed, because very short names would match almost anything.
    const auto [endOfOne, endOfMany] = std::ranges::mismatch(one, many);
    return endOfOne - one.begin() >= 3 && one.end() - endOfOne <= 2 && many.end() - endOfMany <= 3;
}

/// The beginnings and ends of a name, because people shorten it to either: OrderItem to "item", but LineaPedido to
/// "linea", since many languages put the main noun first.
QStringList shortFormsOf(const QString& name)
{
    const QStringList words = Identifier::words(name);
    QStringList names;
    // For two words, the first round gives each word alone, and the second gives the whole name
    // twice. The duplicates do no harm, because the result is only searched.
    for (qsizetype count = 1; count <= words.size(); ++count)
        names << words.first(count).join(u"") << words.last(count).join(u"");
    return names;
}

/// Whether a list is named after the end of a compound word: `posten` for Rechnungsposten.
bool isNamedAfterEnd(const QString& name, const QString& list)
{
    // Shorter ends would match too many unrelated lists. For Rechnungsposten, the match comes at
    // `start` 9, where "posten" is left. The whole name isn't tried here, because `isNamedAfter`
    // has already compared it.
    constexpr int shortest = 4;
    for (qsizetype start = 1; start + shortest <= name.size(); ++start) {
        if (differInEnding(name.sliced(start), list))
            return true;
    }
    return false;
}

/// Whether the field refers to the entity and is named after all or part of its name: `tool` for a Tool, `tools` for a
/// list of tools, and `items` for a list of OrderItem.
bool isNamedAfter(const EntityDefinition& entity, const FieldDefinition& field)
{
    // The type decides first. A field that merely sounds like the entity but has another type
    // never counts.
    if (field.type.entity != entity.name)
        return false;
    const auto names = shortFormsOf(entity.name);
    const auto isSame = [&](const QString& name) { return Identifier::isSame(field.name, name); };
    // A single reference has to match a form of the singular name. The looser comparison of
    // endings is only for lists, whose plurals can be irregular.
    if (field.type.kind == FieldType::Kind::entity)
        return std::ranges::any_of(names, isSame);
    return std::ranges::any_of(shortFormsOf(entity.pluralName) + shortFormsOf(entity.firstPlural), isSame) ||
           std::ranges::any_of(names, [&](const QString& name) { return differInEnding(name, field.name); }) ||
           isNamedAfterEnd(entity.name, field.name);
}

/// Whether the entity becomes the account if the project has logins. That includes an entity called Users, which would
/// otherwise share the account's routes.
bool isAccount(const EntityDefinition& entity)
{
    const EntityDefinition& user = EntityDefinition::authUser();
    return Identifier::isSame(entity.name, user.name) || Identifier::isSame(entity.name, user.pluralName);
}

// Starts from the built-in user and appends the entity's own fields, so where both have a field,
// the built-in definition wins. The entity's own label and plural name aren't taken over.
EntityDefinition asAuthUser(const EntityDefinition& own)
{
    EntityDefinition user = EntityDefinition::authUser();
    for (FieldDefinition field : own.fields) {
        field.isRequired = false;
        const auto isSame = [&](const FieldDefinition& other) { return Identifier::isSame(field.name, other.name); };
        if (!Identifier::isSame(field.name, u"password"_s) &&
            std::ranges::none_of(EntityDefinition::authUser().fields, isSame))
            user.fields << field;
    }
    return user;
}

// Adds the name that people see to an entity or a type in the outline, such as `Hive, shown as
// "Colony"`.
QString withLabel(const QString& text, const QString& label)
{
    // Both values go into a single `arg` call, so a "%2" inside the text isn't mistaken for a
    // placeholder.
    return label.isEmpty() ? text : u"%1, shown as \"%2\""_s.arg(text, label);
}
} // namespace

// The outline parser only runs if the JSON parser finds no entities. Template fields are added at
// the end, so both formats get them.
QList<EntityDefinition> DataModel::parseEntitiesFromRequirements(const QString& reply,
                                                                 std::optional<WebTemplate> webTemplate,
                                                                 bool withLogins,
                                                                 const QList<EntityDefinition>& earlier)
{
    QList<EntityDefinition> entities = EntityDefinition::parseFromJSON(reply, withLogins, earlier);
    if (entities.isEmpty())
        entities = EntityDefinition::parseFromText(reply, withLogins, earlier);
    logLine(u"📊 [Quorin] Parsed %1 entities from requirements"_s.arg(entities.size()));
    return withTemplateFields(entities, webTemplate, withLogins);
}

// The second attempt puts the outline's heading in front of the reply. No template is passed on,
// so a board's fields aren't added here. A reply without entities is parsed and logged twice.
QList<EntityDefinition> DataModel::parseAnswer(const QString& reply, bool withLogins,
                                               const QList<EntityDefinition>& earlier)
{
    const QList<EntityDefinition> entities = parseEntitiesFromRequirements(reply, {}, withLogins, earlier);
    return entities.isEmpty() ? parseEntitiesFromRequirements(u"DATA MODELS:\n"_s + reply, {}, withLogins, earlier)
                              : entities;
}

// Only the task board needs more fields. For another template, or none, the list comes back
// unchanged.
QList<EntityDefinition> DataModel::withTemplateFields(QList<EntityDefinition> entities,
                                                      std::optional<WebTemplate> webTemplate, bool withLogins)
{
    if (webTemplate == WebTemplate::taskKanban && !entities.isEmpty())
        addKanbanFields(entities, withLogins);
    return entities;
}

// Auth is renamed before anything else. If the project has no user entity of its own, the built-in
// one goes to the end of the list.
QList<EntityDefinition> DataModel::withAuthUser(QList<EntityDefinition> entities)
{
    entities = withAuthRenamed(std::move(entities));
    const EntityDefinition& user = EntityDefinition::authUser();
    // An entity called Users would share its routes with the accounts.
    for (const QString& name : {user.name, user.pluralName}) {
        const auto own = std::ranges::find_if(
            entities, [&](const EntityDefinition& entity) { return Identifier::isSame(entity.name, name); });
        if (own == entities.end())
            continue;
        // The exchange puts the account in the entity's place and returns the former entity, whose
        // name tells which references to redirect: with Users, a field of type Users now refers to
        // User. `asAuthUser` reads the entity before it's overwritten. The redirection runs
        // afterwards, so it also reaches references from the entity to itself.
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
    // The entity itself has the first name that is tried, so the suffix is added at least once:
    // Auth becomes AuthRecord, or AuthRecordRecord if there's already an AuthRecord.
    while (std::ranges::any_of(entities, hasName(name)))
        name += u"Record"_s;
    // The exchange returns the old name in its own spelling. That matters because the search for
    // Auth ignores case, but `redirectReferences` doesn't.
    redirectReferences(entities, std::exchange(auth->name, name), name);
    return entities;
}

// Covers single references and lists alike, since both keep the name in `type.entity`. `from` must
// not be empty, because fields that refer to nothing have an empty name there.
void DataModel::redirectReferences(QList<EntityDefinition>& entities, const QString& from, const QString& to)
{
    for (EntityDefinition& entity : entities) {
        for (FieldDefinition& field : entity.fields) {
            if (field.type.entity == from)
                field.type.entity = to;
        }
    }
}

QString DataModel::boardEntity(const QList<EntityDefinition>& entities, bool withLogins)
{
    QStringList names;
    for (const EntityDefinition& entity : entities) {
        if (!withLogins || !isAccount(entity))
            names << entity.name;
    }
    // The filter keeps the order, so Project, SubTask and Task give SubTask. Without a match, it's
    // Project, and without any names, the result is empty.
    return names.filter(u"task"_s, Qt::CaseInsensitive).value(0, names.value(0));
}

QList<EntityDefinition> DataModel::withBoardStatus(const CodeGenerationRequest& request,
                                                   QList<EntityDefinition> entities)
{
    if (request.webTemplate != WebTemplate::taskKanban || request.webFramework != WebFramework::plainHTML)
        return entities;
    const QString status = u"status"_s;
    // The earlier entities come first, so a new TaskNote can't take the board away from an
    // existing Task.
    const QString cards = boardEntity(request.earlierEntities + entities, request.includeAuth);
    const EntityDefinition* const before = namesake(request.earlierEntities, cards);
    const FieldDefinition* const stored = before ? namesake(before->fields, status) : nullptr;
    const auto entity = std::ranges::find(entities, cards, &EntityDefinition::name);
    // If the project already stores a status that isn't text, its type stays, because a stored
    // field must not change its type.
    if (entity == entities.end() || (stored && stored->type.kind != FieldType::Kind::string))
        return entities;
    const auto field = std::ranges::find(entity->fields, status, &FieldDefinition::name);
    if (field == entity->fields.end())
        return entities;
    // The type has to be reset before `refersTo` runs, or this field would still count as a
    // reference to the statuses. If it was text already, `statuses` is empty. The field itself
    // then matches that empty name, so nothing is removed.
    const QString statuses = std::exchange(field->type, {}).entity;
    if (!refersTo(entities, statuses))
        entities.removeIf([&](const EntityDefinition& other) { return other.name == statuses; });
    return entities;
}

bool DataModel::refersTo(const QList<EntityDefinition>& entities, const QString& name)
{
    return std::ranges::any_of(entities, [&](const EntityDefinition& entity) {
        return std::ranges::any_of(entity.fields,
                                   [&](const FieldDefinition& field) { return field.type.entity == name; });
    });
}

QList<EntityDefinition> DataModel::withoutMirroredLists(QList<EntityDefinition> entities,
                                                        const QList<EntityDefinition>& earlier)
{
    // Each change is written back at once, so only one of two mirrored lists goes. After Tool has
    // lost `categories`, `otherSideOf` finds no counterpart for a Category's `tools`, and that
    // list stays. The order of the entities decides which one is kept.
    for (EntityDefinition& owner : entities) {
        const EntityDefinition* before = namesake(earlier, owner.name);
        const auto isMirrored = [&](const FieldDefinition& field) {
            const FieldDefinition* otherSide = otherSideOf(owner, field, entities);
            return otherSide && otherSide->type.kind == FieldType::Kind::entityList &&
                   !(before && namesake(before->fields, field.name));
        };
        // Works on a copy, so that the result can be discarded if no fields are left.
        EntityDefinition shorter = owner;
        shorter.fields.removeIf(isMirrored);
        if (!shorter.fields.isEmpty()) // an entity needs at least one field
            owner = shorter;
    }
    return entities;
}

QList<EntityDefinition> DataModel::withLabeledReferences(QList<EntityDefinition> entities)
{
    for (EntityDefinition& owner : entities) {
        for (FieldDefinition& field : owner.fields) {
            const auto target = std::ranges::find(entities, field.type.entity, &EntityDefinition::name);
            const bool isLabeled = target != entities.end() && !target->label.isEmpty();
            // A label that the field already has wins. References named after a role, such as
            // `origin` of type Hive, get none, because the entity's label would hide what they're
            // for.
            if (isLabeled && field.label.isEmpty() && isNamedAfter(*target, field))
                field.label = field.type.kind == FieldType::Kind::entity ? target->label : target->pluralName;
        }
    }
    return entities;
}

QList<EntityDefinition> DataModel::withoutLogins(QList<EntityDefinition> entities)
{
    for (EntityDefinition& entity : entities) {
        if (entity.isAuthUserEntity())
            entity.fields.removeIf(
                [](const FieldDefinition& field) { return EntityDefinition::authUser().fields.contains(field); });
    }
    // An account with nothing but built-in fields is empty by now, so it goes as a whole. One with
    // other fields stays with just those.
    entities.removeIf([](const EntityDefinition& entity) { return entity.fields.isEmpty(); });
    return entities;
}

QString DataModel::scope(const QList<EntityDefinition>& entities, const CodeGenerationRequest& request)
{
    if (entities.isEmpty())
        return {};
    QStringList kept;
    for (const EntityDefinition& entity : entities)
        kept << entity.pluralLabel();
    const QString list = QLocale(QLocale::English).createSeparatedList(kept);
    // Without a backend there's nothing to say about logins, so `includeAuth` only matters below.
    if (request.appType == AppType::webApp)
        return qtTrId("codeGen.withoutBackend").arg(list);
    return qtTrId("codeGen.scope").arg(list) + u' ' +
           (request.includeAuth ? qtTrId("codeGen.withLogins") : qtTrId("codeGen.withoutLogins"));
}

// The result points into `entities`, so it's only valid while the caller leaves that list and its
// fields alone.
const FieldDefinition* DataModel::otherSideOf(const EntityDefinition& owner, const FieldDefinition& list,
                                              const QList<EntityDefinition>& entities)
{
    const auto target = std::ranges::find(entities, list.type.entity, &EntityDefinition::name);
    if (list.type.kind != FieldType::Kind::entityList || target == entities.end() || !isNamedAfter(*target, list))
        return nullptr;
    QList<const FieldDefinition*> references, lists;
    for (const FieldDefinition& field : target->fields) {
        // An entity's lists of itself are left out, because a Person's `persons` would otherwise
        // be found as its own other side, and `withoutMirroredLists` would remove it.
        if (field.type == FieldType{FieldType::Kind::entity, owner.name})
            references << &field;
        else if (target->name != owner.name && field.type.kind == FieldType::Kind::entityList)
            lists << &field;
    }
    const auto isNamesake = [&](const FieldDefinition* field) { return isNamedAfter(owner, *field); };
    // If a Loan has both `tool` and `spareTool`, the one named after Tool wins. Two references
    // with other names are ambiguous, so neither is chosen, and the search goes on with the lists.
    if (const auto namesake = std::ranges::find_if(references, isNamesake); namesake != references.end())
        return *namesake;
    if (references.size() == 1)
        return references.first();
    const auto namesake = std::ranges::find_if(lists, isNamesake);
    return namesake == lists.end() ? nullptr : *namesake;
}

bool DataModel::isRequired(const EntityDefinition& entity, const FieldDefinition& field,
                           const QList<EntityDefinition>& entities)
{
    if (!field.isRequired || field.type.kind != FieldType::Kind::entity)
        return field.isRequired && field.type.kind != FieldType::Kind::entityList;
    // Follows required references from entity to entity, and the list grows while the loop runs.
    // If a Loan needs a Tool, a Tool an Owner, and an Owner a Loan, it ends as Tool, Owner, Loan.
    // It contains Loan, so a Loan's `tool` isn't required. Names are added only once, which ends
    // the loop even if there's a circle elsewhere. A reference from an entity to itself is a
    // circle from the start.
    QStringList needed = {field.type.entity};
    for (qsizetype index = 0; index < needed.size(); ++index) {
        const auto target = std::ranges::find(entities, needed[index], &EntityDefinition::name);
        for (const FieldDefinition& other : target == entities.end() ? QList<FieldDefinition>() : target->fields) {
            if (other.isRequired && other.type.kind == FieldType::Kind::entity && !needed.contains(other.type.entity))
                needed << other.type.entity;
        }
    }
    return !needed.contains(entity.name);
}

// `type` is called on each field's type, so the same outline can be written with different names
// for the types. Without entities, only the heading is left.
QString DataModel::designText(const QList<EntityDefinition>& entities, QString (FieldType::*type)() const)
{
    QStringList lines = {u"DATA MODELS:"_s};
    for (const EntityDefinition& entity : entities) {
        lines << u"- %1:"_s.arg(withLabel(entity.name, entity.label));
        for (const FieldDefinition& field : entity.fields)
            lines << u"  - %1 (%2)"_s.arg(field.name, withLabel((field.type.*type)(), field.label));
    }
    return lines.join(u'\n');
}
