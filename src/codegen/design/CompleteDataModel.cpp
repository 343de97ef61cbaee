#include "codegen/design/CompleteDataModel.h"

#include "ai/LooseJson.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/design/entities/EarlierModel.h"

using namespace Qt::StringLiterals;

QList<EntityDefinition> completeDataModel(const CodeGenerationRequest& request, const QString& reply)
{
    const QList<EntityDefinition>& earlier = request.earlierEntities;
    const QList<EntityDefinition> entities =
        request.appType == AppType::mobileApp // for a mobile app, the reply has other sections, too
            ? DataModel::parseEntitiesFromRequirements(reply, {}, false, earlier)
            : DataModel::parseAnswer(reply, request.includeAuth, earlier);
    QStringList removed;
    for (const QJsonValue& value : LooseJson::valuesIn(reply))
        removed << value[u"removed"].toVariant().toStringList();
    return EarlierModel::completed(request, entities, removed);
}
