#include "codegen/design/entities/ModelDesignSupport.h"

#include "base/Json.h"
#include "base/text/TextTemplate.h"

using namespace Qt::StringLiterals;

QString ModelDesignSupport::buildPrompt(const QString& appName, const QString& purpose, ModelDesignAppType appType)
{
    static const TextTemplate design(u":/codegen/data-model/design.txt"_s);
    static const TextTemplate mobile(u":/codegen/data-model/mobile.txt"_s);
    return (appType == ModelDesignAppType::mobile ? mobile : design)
        .fill({{u"app"_s, appName}, {u"purpose"_s, purpose}, {u"isBackend"_s, appType == ModelDesignAppType::backend}});
}

QString ModelDesignSupport::buildModelRefinementPrompt(const QString& appName, const QString& purpose,
                                                       const QList<EntityDefinition>& currentEntities,
                                                       const QString& feedback)
{
    static const TextTemplate prompt(u":/codegen/data-model/refinement.txt"_s);
    QJsonArray entities;
    for (const EntityDefinition& entity : currentEntities) {
        QJsonArray fields;
        for (const FieldDefinition& field : entity.fields)
            fields << QJsonObject{
                {u"name"_s, field.name}, {u"type"_s, field.type.text()}, {u"required"_s, field.isRequired}};
        entities << QJsonObject{{u"name"_s, entity.name}, {u"pluralName"_s, entity.pluralName}, {u"fields"_s, fields}};
    }
    const QString model = QString::fromUtf8(Json::pretty(QJsonObject{{u"entities"_s, entities}})).trimmed();
    return prompt.fill({{u"app"_s, appName}, {u"purpose"_s, purpose}, {u"model"_s, model}, {u"feedback"_s, feedback}});
}
