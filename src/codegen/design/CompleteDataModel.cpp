#include "codegen/design/CompleteDataModel.h"

#include "ai/LooseJson.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/names/NamesOf.h"

using namespace Qt::StringLiterals;

namespace {
/// Asked to "call the guests campers," small models rename the entity, although they should only change its label. Then
/// one entity isn't mentioned at all, and the only new one has all of its fields.
QList<EntityDefinition> withNewLabel(QList<EntityDefinition> earlier, QList<EntityDefinition> entities)
{
    const QString answer = DataModel::designText(entities, &FieldType::text);
    const auto isMissing = [&](const EntityDefinition& entity) { return !answer.contains(entity.name); };
    entities.removeIf([&](const EntityDefinition& entity) { return namesake(earlier, entity.name); });
    const auto isKept = [&](const FieldDefinition& field) { return namesake(entities.first().fields, field.name); };
    const auto missing = std::ranges::find_if(earlier, isMissing);
    if (earlier.size() < 2 || entities.size() != 1 || std::ranges::count_if(earlier, isMissing) != 1 ||
        !std::ranges::all_of(missing->fields, isKept))
        return earlier;
    missing->label = Identifier::asLabel(entities.first().name);
    if (missing->firstPlural.isEmpty())
        missing->firstPlural = missing->pluralName;
    missing->pluralName = entities.first().pluralName;
    return DataModel::withLabeledReferences(earlier);
}
} // namespace

QList<EntityDefinition> completeDataModel(const CodeGenerationRequest& request, const QString& reply)
{
    const auto entitiesIn = [&](const QList<EntityDefinition>& earlier) {
        return request.appType == AppType::mobileApp // for a mobile app, the reply has other sections, too
                   ? DataModel::parseEntitiesFromRequirements(reply, {}, false, earlier)
                   : DataModel::parseAnswer(reply, request.includeAuth, earlier);
    };
    const QList<EntityDefinition> entities = DataModel::withBoardStatus(
        request, entitiesIn(withNewLabel(request.earlierEntities, entitiesIn(request.earlierEntities))));
    QStringList removed;
    for (const QJsonValue& value : LooseJson::valuesIn(reply))
        removed << value[u"removed"].toVariant().toStringList();
    return EarlierModel::completed(request, entities, removed);
}
