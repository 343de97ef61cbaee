/*
 * Compares a design with the entities and screens of earlier requests and words the differences
 * for the user. The helpers each collect names for one kind of difference, sentence() turns such a
 * list into text, and notice() joins what isn't empty. Elements are matched by name, so a new
 * label alone doesn't make something hidden. The design has to be planned already, because with
 * empty entities or screens everything from before would look removed. Nothing here changes the
 * design.
 */
#include "codegen/design/HiddenRecords.h"

#include "base/text/Text.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "codegen/names/NamesOf.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
QString toWords(const EntityDefinition& entity, const FieldDefinition& field)
{
    return qtTrId("codeGen.fieldOf").arg(field.shownLabel(), entity.pluralLabel());
}

/// Fields that another one has replaced because of its new type.
QStringList replacedFields(const ProjectDesign& design)
{
    QStringList names;
    for (const EntityDefinition& before : design.request.earlierEntities) {
        const EntityDefinition* entity = namesake(design.entities, before.name);
        // An entity that is gone has no fields to go through here; notice() lists it as a whole.
        for (const FieldDefinition& field : entity ? entity->fields : QList<FieldDefinition>()) {
            const FieldDefinition* fieldBefore = namesake(before.fields, field.name);
            // The field must have become a former one in this request. Without the check of
            // `fieldBefore`, a replacement would be announced again after each later request.
            if (fieldBefore && EarlierModel::isFormer(field) && !EarlierModel::isFormer(*fieldBefore))
                names << toWords(*entity, field);
        }
    }
    return names;
}

/// Fields that the request wants to be required, although records may already exist without them.
QStringList stillOptionalFields(const ProjectDesign& design)
{
    QStringList names;
    for (const EntityDefinition& before : design.request.earlierEntities) {
        const EntityDefinition* proposed = namesake(design.proposedEntities, before.name);
        const EntityDefinition* entity = namesake(design.entities, before.name);
        // `proposedEntities` is empty unless planning has set it, and then nothing is reported.
        if (!proposed || !entity)
            continue;
        for (const FieldDefinition& field : proposed->fields) {
            const FieldDefinition* fieldBefore = namesake(before.fields, field.name);
            const FieldDefinition* now = namesake(entity->fields, field.name);
            // Takes three versions of a field: if "email" was optional before, is required in the
            // proposal, and is optional in the final design, it's listed. A field that wasn't
            // there before has no `fieldBefore` and is left out.
            const bool isChanged = fieldBefore && now && field.isRequired && !fieldBefore->isRequired;
            if (isChanged && !now->isRequired)
                names << toWords(*entity, field);
        }
    }
    return names;
}

/// The names that the API keeps, with their new labels: "netWeight (weight)".
QStringList relabeledApiNames(const ProjectDesign& design)
{
    const bool hasSnakeCaseKeys = design.request.backendFramework == BackendFramework::python;
    QStringList names;
    // Works for both entities and fields. `now` is null if the element is gone, which isn't a
    // matter of labels. An empty label or the same one as before adds nothing.
    const auto addIfRelabeled = [&](const auto& before, const auto* now, const QString& name) {
        if (now && !now->label.isEmpty() && now->label != before.label)
            names << u"%1 (%2)"_s.arg(name, now->label);
    };
    for (const EntityDefinition& before : design.request.earlierEntities) {
        const EntityDefinition* entity = namesake(design.entities, before.name);
        addIfRelabeled(before, entity, inLowerCase(before.name)); // as in its path
        // Goes through the earlier fields, so fields that are new in this request aren't listed:
        // they have no older name that clients could be using.
        for (const FieldDefinition& field : entity ? before.fields : QList<FieldDefinition>())
            addIfRelabeled(field, namesake(entity->fields, field.name),
                           hasSnakeCaseKeys ? Identifier::snakeCaseKey(field.name) : field.name);
    }
    names.removeDuplicates(); // a field often has the name of the entity that it refers to
    return names;
}

// Goes by the name, so a screen that only got a new title isn't reported as removed. The title is
// what the user has seen, and the name, split into words, stands in if there is none.
QStringList removedScreens(const ProjectDesign& design)
{
    QStringList names;
    for (const ScreenDefinition& screen : design.request.earlierScreens) {
        if (!namesOf(design.screens).contains(screen.name))
            names << (screen.title.isEmpty() ? Identifier::inWords(screen.name) : screen.title);
    }
    return names;
}

// Compares serialized forms, so only what these formats contain counts as a change. Unfinished
// files count as one, too, even if the design is the same, because there is still something to
// write. `withoutLogins` is applied to the design only, so what it strips doesn't make the two
// sides differ.
bool hasNoChanges(const ProjectDesign& design)
{
    return design.request.unfinishedFiles.isEmpty() &&
           ScreenDefinition::formatForPrompt(design.screens) ==
               ScreenDefinition::formatForPrompt(design.request.earlierScreens) &&
           ModelDesignSupport::toJson(DataModel::withoutLogins(design.entities)) ==
               ModelDesignSupport::toJson(design.request.earlierEntities);
}

/// The message with these names. Empty if there are no names.
QString sentence(const char* id, const QStringList& names)
{
    // The ID arrives in a variable, where Qt's translation tools can't find it. That's why callers
    // wrap the literal in QT_TRID_NOOP. The English list reads "A and B" for two names.
    return names.isEmpty() ? QString() : qtTrId(id).arg(QLocale(QLocale::English).createSeparatedList(names));
}
} // namespace

// Starts from EarlierModel::stored(), while notice() compares with `earlierEntities` directly.
QList<EntityDefinition> HiddenRecords::of(const ProjectDesign& design)
{
    return EarlierModel::missingFields(EarlierModel::stored(design.request), design.entities);
}

QString HiddenRecords::notice(const ProjectDesign& design)
{
    const AppType type = design.request.appType;
    const bool isFirst = design.request.earlierEntities.isEmpty() && design.request.earlierScreens.isEmpty();
    if (isFirst || type == AppType::script) // a script is added next to the app and hides nothing
        return {};
    const QStringList shown = namesOf(design.entities);
    QStringList entities, fields;
    for (const EntityDefinition& entity :
         EarlierModel::missingFields(design.request.earlierEntities, design.entities)) {
        const EntityDefinition* const now = namesake(design.entities, entity.name);
        // One entry stands for the whole entity, so its fields aren't listed on top of it.
        if (!now) {
            entities << entity.pluralLabel();
            continue;
        }
        // If Customer is hidden, the field of an Order that refers to it is skipped, as it's gone
        // for the same reason. If Customer is still shown, the field was dropped by itself and is
        // listed.
        for (const FieldDefinition& field : entity.fields) {
            if (field.type.entity.isEmpty() ||
                shown.contains(field.type.entity)) // otherwise, the hidden entity is listed
                fields << toWords(*now, field);
        }
    }
    // New settings alone leave the data and screens as they were, but the user did get a change,
    // so "nothing changed" would be wrong.
    const bool isUnchanged = !design.request.changesSettings && hasNoChanges(design);
    const bool isMobile = type == AppType::mobileApp; // these apps have their own message for hidden fields
    const bool hasPages = type == AppType::webApp || type == AppType::fullStack;
    const QStringList stillOptional = stillOptionalFields(design);
    // The order here is the order in the message. Sentences that don't apply are empty strings,
    // which are removed below so that joining leaves no double spaces.
    QStringList sentences = {
        isUnchanged ? qtTrId("codeGen.nothingChanged") : QString(),
        isUnchanged && hasPages && stillOptional.isEmpty() ? qtTrId("codeGen.fixedLook")
                                                           : QString(), // the user may have wanted a new look
        sentence(QT_TRID_NOOP("codeGen.removedScreens"), isMobile ? removedScreens(design) : QStringList()),
        sentence(QT_TRID_NOOP("codeGen.notShown"), isMobile ? entities : entities + fields),
        sentence(QT_TRID_NOOP("codeGen.notShownOnPhones"), isMobile ? fields : QStringList()),
        sentence(QT_TRID_NOOP("codeGen.replacedFields"), replacedFields(design)),
        sentence(QT_TRID_NOOP("codeGen.stillOptional"), stillOptional),
        sentence(QT_TRID_NOOP("codeGen.sameApiNames"),
                 type == AppType::backendOnly ? relabeledApiNames(design) : QStringList())};
    sentences.removeAll(QString());
    return sentences.join(u' ');
}

QString HiddenRecords::restartNotice(const ProjectDesign& design)
{
    const AppType type = design.request.appType;
    // Only these two types are told to restart, and only if there was a data model before.
    if (design.request.earlierEntities.isEmpty() || (type != AppType::backendOnly && type != AppType::fullStack))
        return {};
    // Has to come first: without changes to the design, both types get the same message about
    // settings.
    if (hasNoChanges(design))
        return qtTrId("codeGen.startBackendWithSettings");
    return type == AppType::fullStack ? qtTrId("codeGen.startBackendForWebsite") : qtTrId("codeGen.startBackendAgain");
}

QString HiddenRecords::withNotice(const QString& text, const ProjectDesign& design)
{
    // Either paragraph may be empty. It's dropped then, so the result has no blank lines at its
    // start or end.
    QStringList paragraphs = {text.trimmed(), notice(design)};
    paragraphs.removeAll(QString());
    return paragraphs.join(u"\n\n");
}
