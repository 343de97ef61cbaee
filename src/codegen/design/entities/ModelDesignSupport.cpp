/*
 * Fills the templates of the prompts that ask for a data model, and writes entities as the JSON
 * that goes into them. `toJson` builds the array, `modelText` wraps and prints it, and the texts
 * for earlier models and refinements embed the result. What `earlierModelText` returns fits the
 * `earlierModel` parameter of `buildPrompt`. The templates are static, so each is constructed
 * once, at its first use.
 */
#include "codegen/design/entities/ModelDesignSupport.h"

#include "base/Json.h"
#include "base/text/TextTemplate.h"

using namespace Qt::StringLiterals;

namespace {
QString modelText(const QList<EntityDefinition>& entities)
{
    const QJsonObject model{{u"entities"_s, ModelDesignSupport::toJson(entities)}};
    return QString::fromUtf8(Json::pretty(model)).trimmed();
}
// Takes the object by value, so calls can be nested and the caller's object stays unchanged. An
// empty text adds no key at all.
QJsonObject with(QJsonObject object, const QString& key, const QString& text)
{
    if (!text.isEmpty())
        object[key] = text;
    return object;
}
} // namespace

QJsonArray ModelDesignSupport::toJson(const QList<EntityDefinition>& entities)
{
    QJsonArray array;
    for (const EntityDefinition& entity : entities) {
        QJsonArray fields;
        // Long text isn't a `Kind` of its own, so `type.text()` alone would write "string" and the
        // mark would be lost.
        for (const FieldDefinition& field : entity.fields)
            fields << with({{u"name"_s, field.name},
                            {u"type"_s, field.isLongText ? u"long text"_s : field.type.text()},
                            {u"required"_s, field.isRequired}},
                           u"label"_s, field.label);
        const QJsonObject described{
            {u"name"_s, entity.name}, {u"pluralName"_s, entity.pluralName}, {u"fields"_s, fields}};
        array << with(with(described, u"label"_s, entity.label), u"firstPlural"_s, entity.firstPlural);
    }
    return array;
}

QString ModelDesignSupport::earlierModelText(const CodeGenerationRequest& request)
{
    static const TextTemplate text(u":/codegen/data-model/earlier.txt"_s);
    if (request.earlierEntities.isEmpty())
        return {};
    const QList<EntityDefinition>& hidden = request.hiddenEntities;
    // Without hidden entities, the value is an empty string rather than a model with an empty
    // list.
    return text.fill({{u"model"_s, modelText(request.earlierEntities)},
                      {u"hidden"_s, hidden.isEmpty() ? QString() : modelText(hidden)}});
}

QString ModelDesignSupport::buildPrompt(const QString& appName, const QString& purpose, ModelDesignAppType appType,
                                        bool hasLogins, const QString& earlierModel)
{
    static const TextTemplate design(u":/codegen/data-model/design.txt"_s);
    static const TextTemplate mobile(u":/codegen/data-model/mobile.txt"_s);
    // Mobile apps have a template of their own. The other two types share one and differ by
    // `isBackend`.
    return (appType == ModelDesignAppType::mobile ? mobile : design)
        .fill({{u"app"_s, appName},
               {u"purpose"_s, purpose},
               {u"isBackend"_s, appType == ModelDesignAppType::backend},
               {u"hasLogins"_s, hasLogins},
               {u"earlierModel"_s, earlierModel}});
}

QString ModelDesignSupport::buildModelRefinementPrompt(const QString& appName, const QString& purpose,
                                                       const QList<EntityDefinition>& currentEntities,
                                                       const QString& feedback)
{
    static const TextTemplate prompt(u":/codegen/data-model/refinement.txt"_s);
    return prompt.fill({{u"app"_s, appName},
                        {u"purpose"_s, purpose},
                        {u"model"_s, modelText(currentEntities)},
                        {u"feedback"_s, feedback}});
}
