#include "codegen/design/WholeDataModel.h"

#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"
#include "codegen/design/entities/LooseJson.h"
#include "codegen/design/entities/ModelDesignSupport.h"

using namespace Qt::StringLiterals;

namespace {
QList<EntityDefinition> entitiesIn(const QString& reply, const CodeGenerationRequest& request)
{
    if (request.appType == AppType::mobileApp) // the data model is one section of many
        return DataModel::parseEntitiesFromRequirements(reply, {}, false, request.earlierEntities);
    return DataModel::parseAnswer(reply, request.includeAuth, request.earlierEntities);
}

/// What the model says should go.
QStringList removedIn(const QString& reply)
{
    QStringList names;
    for (const QJsonValue& value : LooseJson::valuesIn(reply)) {
        const QJsonValue removed = value[u"removed"];
        names << removed.toString(); // of a single one, models make no list
        for (const QJsonValue& name : removed.toArray())
            names << name.toString();
    }
    return names;
}
} // namespace

Task<QList<EntityDefinition>> wholeDataModel(std::shared_ptr<GenerationRun> run, std::shared_ptr<AIService> service,
                                             CodeGenerationRequest request, QString reply)
{
    const QList<EntityDefinition>& earlier = request.earlierEntities;
    QList<EntityDefinition> entities = entitiesIn(reply, request);
    QStringList missing = EarlierModel::missing(earlier, entities);
    if (request.includeAuth)
        missing.removeAll(EntityDefinition::authUser().name); // the prompt asks for no entity of the accounts
    if (missing.isEmpty())
        co_return EarlierModel::completed(earlier, entities, {});

    run->log(
        u"The data model lacks what is stored already (%1), so the model is asked about it"_s.arg(missing.join(u", ")));
    QString answer;
    try {
        answer =
            co_await askForText(run, service, ModelDesignSupport::buildWholeModelPrompt(request, entities, missing));
    } catch (const AIServiceError& error) {
        if (error.kind != AIServiceError::Kind::promptTooLarge)
            throw;
    }
    if (const QList<EntityDefinition> whole = entitiesIn(answer, request); !whole.isEmpty())
        entities = whole;
    entities = EarlierModel::completed(earlier, entities, removedIn(answer));
    co_return entities;
}
