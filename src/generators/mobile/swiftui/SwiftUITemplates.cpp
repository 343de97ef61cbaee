/*
 * Computes the values for the templates of a SwiftUI app: the root view, the service, the models
 * and the screens. Pieces of Swift that depend on a field, such as its type, its initial value or
 * the expression that updates it, are built here as text, and `fill` passes them on as JSON.
 * Functions that take both an app and entities need the app's models in the order of the entities,
 * since `modelValues` finds a model's entity by its position.
 */
#include "generators/mobile/swiftui/SwiftUITemplates.h"

#include "base/EnumTable.h"
#include "codegen/names/NamesOf.h"
#include "codegen/names/Plural.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/ScreenFlow.h"
#include "generators/mobile/swiftui/SwiftNames.h"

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
    // A list without an entity holds strings, so an optional one becomes `[String]?`. An optional
    // list of `Tag` becomes `[Tag]?`.
    const QString element = field.type.entity.isEmpty() ? u"String"_s : field.type.entity;
    return types[int(field.type.kind)].toString().replace(u'%', element) + (field.isRequired ? u""_s : u"?"_s);
}

/// The initial value of a field. Items that an earlier version of the app stored without this field get it, too.
QString defaultOf(const FieldDefinition& field)
{
    constexpr auto values = enumTable<FieldType::Kind, QStringView>({
        {FieldType::Kind::entity, u"%()"},
        {FieldType::Kind::entityList, u"[]"},
        {FieldType::Kind::string, u"\"\""},
        {FieldType::Kind::number, u"0"},
        {FieldType::Kind::boolean, u"false"},
        {FieldType::Kind::date, u"Date()"},
    });
    // A required reference starts as `Tag()`, which needs an initializer without mandatory
    // arguments. That's why `generateModelFile` gives each parameter a default.
    return field.isRequired ? values[int(field.type.kind)].toString().replace(u'%', field.type.entity) : u"nil"_s;
}

QString snakeCase(QString name)
{
    // The lookbehind prevents an underscore at the start of the name. Each further capital gets
    // one: `dueDate` becomes `due_date`, and `imageURL` becomes `image_u_r_l`.
    static const QRegularExpression wordStart(uR"((?<=.)(?=\p{Lu}))"_s);
    return name.replace(wordStart, u"_"_s).toLower();
}

/// An expression for a record's field in which the changed item replaces its copies.
QString withChanged(const FieldDefinition& field, bool isModelItself, bool containsItself)
{
    const bool isList = field.type.kind == FieldType::Kind::entityList;
    const bool isValue = !isList && field.isRequired;
    const QString copy = isValue ? u"record."_s + field.name : u"$0"_s;
    const QString inside = u"with(item, in: %1)"_s.arg(copy);
    // If the field holds the changed model itself, the ids decide. A copy with another id stays as
    // it is, or is searched in turn if the model can contain itself.
    const QString changed =
        isModelItself ? u"%1.id == item.id ? item : %2"_s.arg(copy, containsItself ? inside : copy) : inside;
    if (isValue)
        return changed;
    // An optional reference goes through `map` too, so nil stays nil: `record.owner.map { $0.id ==
    // item.id ? item : $0 }`. An optional list needs `?.`, because `map` would otherwise run on
    // the optional instead of the items.
    return u"record.%1%2.map { %3 }"_s.arg(field.name, isList && !field.isRequired ? u"?"_s : u""_s, changed);
}

/// The service's methods are named after the entities, even if their types have other names.
QJsonArray modelValues(const MobileApp& app, const QList<EntityDefinition>& entities, const QStringList& names)
{
    const QStringList types = namesOf(app.models);
    QJsonArray models;
    for (const QJsonValue& value : app.values(names)) {
        QJsonObject model = value.toObject();
        // The names must be types of the app, or there's no position to look up. `TaskItem` leads
        // to its place among the types, and the entity at the same place gives the noun `Task`.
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
    MobileApp structs = app;
    // In these models, references that would make a struct contain itself are UUIDs. They hold no
    // copy of the item, so there's nothing to replace in them.
    structs.models = SwiftNames::structsOf(app.models);
    const QStringList stored = app.storedModels();
    QJsonArray models;
    for (const QJsonValue& value : modelValues(app, entities, stored)) {
        QJsonObject model = value.toObject();
        const QString name = model[u"name"].toString();
        model[u"holders"] =
            structs.modelsEmbedding(name, stored, [&](const FieldDefinition& field, bool isModelItself) {
                return withChanged(field, isModelItself, structs.embeds(name, name));
            });
        models << model;
    }
    return fill(u"AppService.swift"_s, {{u"models"_s, models}});
}

QString SwiftUITemplates::generateModelFile(const EntityDefinition& model)
{
    // All field names are reserved from the start, so a snake-case key can't be the name of
    // another field. The key stays empty for `title`, which is its own snake case, and for
    // `dueDate` if there's also a field `due_date`.
    QStringList keys = {u"id"_s};
    for (const FieldDefinition& field : model.fields)
        keys << field.name;
    QStringList parameters = {u"id: UUID = UUID()"_s};
    QJsonArray fields;
    for (const FieldDefinition& field : model.fields) {
        // Every field needs a key of its own.
        const QString key = keys.contains(snakeCase(field.name)) ? QString() : keys.emplace_back(snakeCase(field.name));
        parameters << u"%1: %2 = %3"_s.arg(field.name, typeOf(field), defaultOf(field));
        const QString type = typeOf(field);
        fields << QJsonObject{{u"name"_s, field.name},
                              {u"type"_s, type},
                              {u"storedType"_s, field.isRequired ? type : type.chopped(1)},
                              {u"orDefault"_s, field.isRequired ? u" ?? "_s + defaultOf(field) : QString()},
                              {u"key"_s, key}};
    }
    return fill(u"Model.swift"_s,
                {{u"name"_s, model.name}, {u"fields"_s, fields}, {u"parameters"_s, parameters.join(u", ")}});
}

QString SwiftUITemplates::generateViewSkeleton(const ScreenDefinition& screen, const MobileApp& app,
                                               const QList<EntityDefinition>& entities)
{
    QJsonArray links;
    for (const QString& name : screen.navigatesTo)
        links << QJsonObject{{u"name"_s, name}, {u"item"_s, app.itemModels.value(name)}};
    const QString item = app.itemModels.value(screen.name);
    // Without an item this is null, and asking it for the plural below gives an undefined value
    // instead of failing.
    const QJsonValue itemValues = item.isEmpty() ? QJsonValue() : modelValues(app, entities, {item}).first();
    // Lists are filled just for tabs. A screen that isn't a tab is marked with `isOpened` and gets
    // none.
    const bool isTab = namesOf(ScreenFlow::tabs(app.screens)).contains(screen.name);
    return fill(u"View.swift"_s, {{u"screen"_s, MobileValues::of(screen)},
                                  {u"label"_s, MobileApp::label(screen)},
                                  {u"item"_s, item},
                                  {u"itemPlural"_s, itemValues[u"plural"]},
                                  {u"isOpened"_s, !isTab},
                                  {u"lists"_s, modelValues(app, entities, isTab ? screen.modelsUsed : QStringList())},
                                  {u"links"_s, links}});
}
