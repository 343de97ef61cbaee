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
    return qtTrId("codeGen.fieldOf")
        .arg(field.label.isEmpty() ? Identifier::inWords(field.name) : field.label,
             Identifier::inWords(entity.pluralName));
}

/// Fields that used to take any text and now take only certain values. In a mobile app, references are left out,
/// because the app still shows the old text, as the referenced record's name.
QStringList formerTextFields(const ProjectDesign& design)
{
    QStringList names;
    for (const EntityDefinition& before : design.request.earlierEntities) {
        const EntityDefinition* entity = namesake(design.entities, before.name);
        for (const FieldDefinition& field : entity ? entity->fields : QList<FieldDefinition>()) {
            const FieldDefinition* fieldBefore = namesake(before.fields, field.name);
            const bool isName =
                design.request.appType == AppType::mobileApp && field.type.kind == FieldType::Kind::entity;
            if (fieldBefore && fieldBefore->type == FieldType() && field.type != FieldType() && !isName)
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
        if (!proposed || !entity)
            continue;
        for (const FieldDefinition& field : proposed->fields) {
            const FieldDefinition* fieldBefore = namesake(before.fields, field.name);
            const FieldDefinition* now = namesake(entity->fields, field.name);
            const bool isChanged = fieldBefore && now && field.isRequired && !fieldBefore->isRequired;
            if (isChanged && !now->isRequired)
                names << toWords(*entity, field);
        }
    }
    return names;
}

struct ApiNames
{
    QStringList relabeled; ///< the names that stay, with their new labels: "netWeight (weight)"
    QStringList retyped;   ///< the names of fields with another type, with the old names: "timeChoice (formerly time)"
};

ApiNames apiNames(const ProjectDesign& design)
{
    const bool hasSnakeCaseKeys = design.request.backendFramework == BackendFramework::python;
    const auto keyOf = [&](const FieldDefinition& field) {
        return hasSnakeCaseKeys ? Identifier::snakeCaseKey(field.name) : field.name;
    };
    ApiNames names;
    const auto addIfRelabeled = [&](const auto& before, const auto* now, const QString& name) {
        if (now && !now->label.isEmpty() && now->label != before.label)
            names.relabeled << u"%1 (%2)"_s.arg(name, now->label);
    };
    for (const EntityDefinition& before : design.request.earlierEntities) {
        const EntityDefinition* entity = namesake(design.entities, before.name);
        addIfRelabeled(before, entity, inLowerCase(before.name)); // as in its path
        for (const FieldDefinition& field : entity ? before.fields : QList<FieldDefinition>()) {
            const FieldDefinition* retyped = EarlierModel::retypedVersionOf(field, entity->fields);
            if (!retyped)
                addIfRelabeled(field, namesake(entity->fields, field.name), keyOf(field));
            else if (!namesake(before.fields, retyped->name))
                names.retyped << qtTrId("codeGen.nameBefore").arg(keyOf(*retyped), keyOf(field));
        }
    }
    names.relabeled.removeDuplicates(); // a field often has the name of the entity that it refers to
    return names;
}

QStringList removedScreens(const ProjectDesign& design)
{
    QStringList names;
    for (const ScreenDefinition& screen : design.request.earlierScreens) {
        if (!namesOf(design.screens).contains(screen.name))
            names << (screen.title.isEmpty() ? Identifier::inWords(screen.name) : screen.title);
    }
    return names;
}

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
    return names.isEmpty() ? QString() : qtTrId(id).arg(QLocale(QLocale::English).createSeparatedList(names));
}
} // namespace

QList<EntityDefinition> HiddenRecords::of(const ProjectDesign& design)
{
    const CodeGenerationRequest& request = design.request;
    return EarlierModel::missingFields(EarlierModel::completed(request.hiddenEntities, request.earlierEntities, {}),
                                       design.entities);
}

QString HiddenRecords::notice(const ProjectDesign& design)
{
    const AppType type = design.request.appType;
    const bool isFirst = design.request.earlierEntities.isEmpty() && design.request.earlierScreens.isEmpty();
    if (isFirst || type == AppType::script) // a script is added next to the app and hides nothing
        return {};
    const QStringList shown = namesOf(design.entities);
    QStringList entities, fields;
    for (const EntityDefinition& entity : of(design)) {
        if (!shown.contains(entity.name)) {
            entities << Identifier::inWords(entity.pluralName);
            continue;
        }
        for (const FieldDefinition& field : entity.fields) {
            if (field.type.entity.isEmpty() ||
                shown.contains(field.type.entity)) // otherwise, the hidden entity is listed
                fields << toWords(entity, field);
        }
    }
    const bool isUnchanged = !design.request.changesOnlySettings && hasNoChanges(design);
    const bool isMobile = type == AppType::mobileApp; // these apps have their own message for hidden fields
    const ApiNames api = type == AppType::backendOnly ? apiNames(design) : ApiNames();
    const bool hasPages = type == AppType::webApp || type == AppType::fullStack;
    const QStringList stillOptional = stillOptionalFields(design);
    QStringList sentences = {
        isUnchanged ? qtTrId("codeGen.nothingChanged") : QString(),
        isUnchanged && hasPages && stillOptional.isEmpty() ? qtTrId("codeGen.fixedLook")
                                                           : QString(), // the user may have wanted a new look
        sentence(QT_TRID_NOOP("codeGen.removedScreens"), isMobile ? removedScreens(design) : QStringList()),
        sentence(QT_TRID_NOOP("codeGen.notShown"), isMobile ? entities : entities + fields),
        sentence(QT_TRID_NOOP("codeGen.notShownOnPhones"), isMobile ? fields : QStringList()),
        sentence(QT_TRID_NOOP("codeGen.noLongerTexts"), formerTextFields(design)),
        sentence(QT_TRID_NOOP("codeGen.stillOptional"), stillOptional),
        sentence(QT_TRID_NOOP("codeGen.sameApiNames"), api.relabeled),
        sentence(QT_TRID_NOOP("codeGen.newApiNames"), api.retyped)};
    sentences.removeAll(QString());
    return sentences.join(u' ');
}

QString HiddenRecords::restartNotice(const ProjectDesign& design)
{
    const AppType type = design.request.appType;
    if (design.request.earlierEntities.isEmpty() || (type != AppType::backendOnly && type != AppType::fullStack))
        return {};
    if (hasNoChanges(design))
        return qtTrId("codeGen.startBackendWithSettings");
    return type == AppType::fullStack ? qtTrId("codeGen.startBackendForWebsite") : qtTrId("codeGen.startBackendAgain");
}

QString HiddenRecords::withNotice(const QString& text, const ProjectDesign& design)
{
    QStringList paragraphs = {text.trimmed(), notice(design)};
    paragraphs.removeAll(QString());
    return paragraphs.join(u"\n\n");
}
