#include "codegen/design/HiddenRecords.h"

#include "codegen/design/entities/EarlierModel.h"
#include "codegen/names/NamesOf.h"

#include <QLocale>

using namespace Qt::StringLiterals;

namespace {
QString inWords(const QString& name)
{
    return Identifier::words(name).join(u' ');
}

/// Empty without any.
QString sentence(const char* id, const QStringList& names)
{
    return names.isEmpty() ? QString() : qtTrId(id).arg(QLocale(QLocale::English).createSeparatedList(names));
}
} // namespace

QList<EntityDefinition> HiddenRecords::of(const ProjectDesign& design)
{
    const CodeGenerationRequest& request = design.request;
    return EarlierModel::lacking(EarlierModel::completed(request.hiddenEntities, request.earlierEntities, {}),
                                 design.entities);
}

QString HiddenRecords::notice(const ProjectDesign& design)
{
    const AppType type = design.request.appType;
    if (design.request.earlierEntities.isEmpty())
        return {};
    const QStringList shown = namesOf(design.entities);
    QStringList entities, fields;
    for (const EntityDefinition& entity : of(design)) {
        const QString plural = inWords(entity.pluralName);
        if (!shown.contains(entity.name)) {
            entities << plural;
            continue;
        }
        for (const FieldDefinition& field : entity.fields) {
            if (field.type.entity.isEmpty() || shown.contains(field.type.entity)) // else it is named already
                fields << qtTrId("codeGen.fieldOf").arg(inWords(field.name), plural);
        }
    }
    const bool isMobile = type == AppType::mobileApp; // stores a record as a whole
    QStringList sentences = {sentence(QT_TRID_NOOP("codeGen.notShown"), isMobile ? entities : entities + fields),
                             sentence(QT_TRID_NOOP("codeGen.notShownOnPhones"), isMobile ? fields : QStringList())};
    if (type == AppType::backendOnly || type == AppType::fullStack)
        sentences << qtTrId("codeGen.startBackendAgain");
    sentences.removeAll(QString());
    return sentences.join(u' ');
}

QString HiddenRecords::withNotice(const QString& text, const ProjectDesign& design)
{
    QStringList paragraphs = {text.trimmed(), notice(design)};
    paragraphs.removeAll(QString());
    return paragraphs.join(u"\n\n");
}
