#include "generators/mobile/swiftui/SwiftUITemplates.h"

#include "base/EnumTable.h"
#include "codegen/names/NamesOf.h"
#include "codegen/names/Plural.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/ScreenFlow.h"

using namespace Qt::StringLiterals;

namespace {
QString fill(const QString& name, const QJsonObject& values)
{
    return MobileValues::fill(MobileFramework::swiftUI, name, values);
}

QString typeOf(const FieldDefinition& field)
{
    constexpr auto types = enumTable<FieldType::Kind, QStringView>({
        {FieldType::Kind::entity, u"%"},
        {FieldType::Kind::entityList, u"[%]"},
        {FieldType::Kind::string, u"String"},
        {FieldType::Kind::number, u"Double"},
        {FieldType::Kind::boolean, u"Bool"},
        {FieldType::Kind::date, u"Date"},
    });
    const QString element = field.type.entity.isEmpty() ? u"String"_s : field.type.entity;
    return types[int(field.type.kind)].toString().replace(u'%', element) + (field.isRequired ? u""_s : u"?"_s);
}

QString snakeCase(QString name)
{
    static const QRegularExpression wordStart(uR"((?<=.)(?=\p{Lu}))"_s);
    return name.replace(wordStart, u"_"_s).toLower();
}

/// The service's methods are called after the entities, whatever their types are called.
QJsonArray modelValues(const MobileApp& app, const QList<EntityDefinition>& entities, const QStringList& names)
{
    const QStringList types = namesOf(app.models);
    QJsonArray models;
    for (const QJsonValue& value : app.values(names)) {
        QJsonObject model = value.toObject();
        const QString noun = entities[types.indexOf(model[u"name"].toString())].name;
        model[u"noun"] = noun;
        model[u"plural"] = pluralize(noun);
        models << model;
    }
    return models;
}
} // namespace

QString SwiftUITemplates::generateContentView(const MobileApp& app)
{
    QJsonArray tabs;
    for (const ScreenDefinition& screen : ScreenFlow::tabs(app.screens)) {
        tabs << QJsonObject{
            {u"view"_s, screen.name}, {u"title"_s, MobileApp::label(screen)}, {u"followsAnother"_s, !tabs.isEmpty()}};
    }
    return fill(u"ContentView.swift"_s,
                {{u"tabs"_s, tabs}, {u"only"_s, tabs.size() == 1 ? app.screens.first().name : QString()}});
}

QString SwiftUITemplates::generateAppServiceSkeleton(const MobileApp& app, const QList<EntityDefinition>& entities)
{
    return fill(u"AppService.swift"_s, {{u"models"_s, modelValues(app, entities, app.storedModels())}});
}

QString SwiftUITemplates::generateModelFile(const EntityDefinition& model)
{
    QStringList keys = {u"id"_s};
    for (const FieldDefinition& field : model.fields)
        keys << field.name;
    QStringList parameters = {u"id: UUID = UUID()"_s};
    QJsonArray fields;
    for (const FieldDefinition& field : model.fields) {
        // No two fields may have one key.
        const QString key = keys.contains(snakeCase(field.name)) ? QString() : keys.emplace_back(snakeCase(field.name));
        parameters << u"%1: %2%3"_s.arg(field.name, typeOf(field), field.isRequired ? u""_s : u" = nil"_s);
        fields << QJsonObject{{u"name"_s, field.name}, {u"type"_s, typeOf(field)}, {u"key"_s, key}};
    }
    return fill(u"Model.swift"_s, {{u"name"_s, model.name},
                                   {u"fields"_s, fields},
                                   {u"parameters"_s, parameters.join(u", ")},
                                   {u"hasKeys"_s, keys.size() > parameters.size()}});
}

QString SwiftUITemplates::generateViewSkeleton(const ScreenDefinition& screen, const MobileApp& app,
                                               const QList<EntityDefinition>& entities)
{
    QJsonArray links;
    for (const QString& name : screen.navigatesTo)
        links << QJsonObject{{u"name"_s, name}, {u"item"_s, app.items.value(name)}};
    const bool isTab = namesOf(ScreenFlow::tabs(app.screens)).contains(screen.name);
    return fill(u"View.swift"_s, {{u"screen"_s, MobileValues::of(screen)},
                                  {u"label"_s, MobileApp::label(screen)},
                                  {u"item"_s, app.items.value(screen.name)},
                                  {u"isOpened"_s, !isTab},
                                  {u"lists"_s, modelValues(app, entities, isTab ? screen.modelsUsed : QStringList())},
                                  {u"links"_s, links}});
}
