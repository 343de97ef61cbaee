#include "codegen/design/CompleteDataModel.h"

#include "ai/LooseJson.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/design/entities/ModelDesignSupport.h"
#include "codegen/names/Identifier.h"
#include "codegen/names/NamesOf.h"

using namespace Qt::StringLiterals;

namespace {
QList<EntityDefinition> entitiesIn(const QString& reply, const CodeGenerationRequest& request)
{
    if (request.appType == AppType::mobileApp) // for a mobile app, the reply has other sections, too
        return DataModel::parseEntitiesFromRequirements(reply, {}, false, request.earlierEntities);
    return DataModel::parseAnswer(reply, request.includeAuth, request.earlierEntities);
}

/// The names of everything that the model wants to remove.
QStringList removedIn(const QString& reply)
{
    QStringList names;
    for (const QJsonValue& value : LooseJson::valuesIn(reply)) {
        const QJsonValue removed = value[u"removed"];
        names << removed.toString(); // models may give a single name without a list
        for (const QJsonValue& name : removed.toArray())
            names << name.toString();
    }
    return names;
}

bool isSame(const QString& word, const QString& other)
{
    return Identifier::isSame(Identifier::from(word), Identifier::from(other));
}

/// If the first answer added entities that only rename existing ones, its references to them now refer to the existing
/// ones. The second answer shows which ones these are: it uses their names as plurals.
void redirectRenamed(QList<EntityDefinition>& first, const QList<EntityDefinition>& second,
                     const QList<EntityDefinition>& earlier)
{
    for (const EntityDefinition& entity : QList(first)) {
        for (const EntityDefinition& now : second) {
            if (!namesake(earlier, entity.name) && namesake(earlier, now.name) &&
                isSame(now.pluralName, entity.pluralName))
                DataModel::redirectReferences(first, entity.name, now.name);
        }
    }
}

/// Entities and fields that the first answer added by mistake, because they only rename existing ones. The second
/// answer shows this: it uses their names as plurals or labels of the existing ones.
QStringList renamedNames(const QList<EntityDefinition>& second, const QList<EntityDefinition>& added)
{
    QStringList names;
    for (const EntityDefinition& entity : added) {
        if (std::ranges::any_of(second, [&](const EntityDefinition& now) {
                return now.name != entity.name && isSame(now.pluralName, entity.pluralName);
            }))
            names << entity.name;
        const auto now = std::ranges::find(second, entity.name, &EntityDefinition::name);
        if (now == second.end())
            continue;
        for (const FieldDefinition& field : entity.fields) {
            const QString word = field.label.isEmpty() ? field.name : field.label;
            if (std::ranges::any_of(now->fields, [&](const FieldDefinition& other) {
                    return other.name != field.name && other.type == field.type && isSame(other.label, word);
                }))
                names << entity.name + u'.' + field.name;
        }
    }
    return names;
}
} // namespace

Task<QList<EntityDefinition>> completeDataModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service,
                                                CodeGenerationRequest request, QString reply)
{
    const QList<EntityDefinition> earlier = request.earlierEntities;
    QList<EntityDefinition> first = entitiesIn(reply, request);
    QStringList missing = EarlierModel::missingNames(earlier, first);
    if (request.includeAuth)
        missing.removeAll(EntityDefinition::authUser().name); // the prompt doesn't ask for the accounts
    if (missing.isEmpty())
        co_return EarlierModel::completed(earlier, first, {});

    run->log(u"The data model leaves out stored data (%1), so the model is asked again"_s.arg(missing.join(u", ")));
    QString answer;
    try {
        answer =
            co_await askForText(run, service, ModelDesignSupport::buildCompleteModelPrompt(request, first, missing));
    } catch (const AIServiceError& error) {
        if (error.kind != AIServiceError::Kind::promptTooLarge)
            throw;
    }
    redirectRenamed(first, entitiesIn(answer, request), earlier);
    const QList<EntityDefinition> completedModel = EarlierModel::completed(earlier, first, {});
    // The second answer may contain only what was missing, so the changes from the first one have to stay, too.
    request.earlierEntities = completedModel;
    const QList<EntityDefinition> second = entitiesIn(answer, request);
    co_return EarlierModel::completed(completedModel, second,
                                      removedIn(answer) +
                                          renamedNames(second, EarlierModel::missingFields(completedModel, earlier)));
}
