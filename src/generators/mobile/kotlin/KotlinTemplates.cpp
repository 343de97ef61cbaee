/*
 * Builds the Kotlin sources that follow from the design: activity, navigation, service, models and
 * first versions of the screens. The functions gather values as JSON, and `fill` adds the package
 * and puts them into a template. Screens and navigation have to agree, so both get their
 * parameters from `parametersOf`, and routes are lowercase screen names throughout. The navigation
 * needs at least one screen, because it starts with the first.
 */
#include "generators/mobile/kotlin/KotlinTemplates.h"

#include "base/EnumTable.h"
#include "codegen/names/Identifier.h"
#include "codegen/names/NamesOf.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/ScreenFlow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
QString fill(const QString& name, const QString& package, QJsonObject values)
{
    values[u"package"] = package;
    return MobileValues::fill(MobileFramework::kotlin, name, values);
}

/// The name and route of a screen, and the model whose item it may be opened with.
QJsonObject routeTo(const QString& screen, const MobileApp& app)
{
    const QString item = app.itemModels.value(screen);
    return {{u"name"_s, screen},
            {u"route"_s, screen.toLower()},
            {u"item"_s, item.isEmpty() ? QJsonValue() : app.values({item}).first()}};
}

QJsonArray parameterValues(const ScreenDefinition& screen, const MobileApp& app)
{
    QJsonArray values;
    // Bound by position, so the order has to match the members of `ScreenParameter`.
    for (const auto& [name, type, defaultValue, argument] : KotlinTemplates::parametersOf(screen, app))
        values << QJsonObject{
            {u"name"_s, name}, {u"type"_s, type}, {u"default"_s, defaultValue}, {u"argument"_s, argument}};
    return values;
}

bool isForm(const ScreenDefinition& screen)
{
    // A single one of these words in the name is enough. `generateScreenSkeleton` then leaves out
    // the lists of models, but still imports the models.
    static const QStringList words = u"editor add form detail details create new log"_s.split(u' ');
    return std::ranges::any_of(Identifier::words(screen.name),
                               [](const QString& word) { return words.contains(word); });
}
} // namespace

QString KotlinTemplates::generateMainActivity(const QString& package, const MobileApp& app)
{
    const bool isAlone = app.screens.size() == 1;
    return fill(u"MainActivity.kt"_s, package,
                {{u"hasRecords"_s, !app.models.isEmpty()},
                 {u"rootPackage"_s, isAlone ? u"screens"_s : u"navigation"_s},
                 {u"root"_s, isAlone ? app.screens.first().name : u"AppNavigation"_s}});
}

QString KotlinTemplates::generateEmptyActivity(const QString& package)
{
    return fill(u"EmptyActivity.kt"_s, package, {});
}

QList<ScreenParameter> KotlinTemplates::parametersOf(const ScreenDefinition& screen, const MobileApp& app)
{
    // The activity opens a lone screen directly, so there's nothing to navigate to and nothing to
    // pass.
    if (app.screens.size() == 1)
        return {};
    // All parameters have defaults, so a screen can also be called without arguments. The last
    // text is the Kotlin expression to pass in a call.
    QList<ScreenParameter> parameters = {{u"onNavigate"_s, u"(String) -> Unit"_s, u"{}"_s, u"onNavigate"_s}};
    // Tabs are reached from the bar and need no way back.
    if (!namesOf(ScreenFlow::tabs(app.screens)).contains(screen.name))
        parameters << ScreenParameter{u"onBack"_s, u"() -> Unit"_s, u"{}"_s, u"{ navController.popBackStack() }"_s};
    // Nullable, because the screen may be opened without an item. A screen for a `Habit` gets
    // `item: Habit? = null`.
    if (const QString model = app.itemModels.value(screen.name); !model.isEmpty())
        parameters << ScreenParameter{u"item"_s, model + u'?', u"null"_s, u"item"_s};
    return parameters;
}

QString KotlinTemplates::generateAppNavigation(const QString& package, const MobileApp& app)
{
    QJsonArray screens;
    for (const ScreenDefinition& screen : app.screens) {
        QJsonObject shown = routeTo(screen.name, app);
        shown[u"parameters"] = parameterValues(screen, app);
        screens << shown;
    }
    QJsonArray tabs;
    // Tabs and the start refer to screens by route, so they need the same lowercase form as in
    // `routeTo`.
    for (const ScreenDefinition& screen : ScreenFlow::tabs(app.screens))
        tabs << QJsonObject{{u"label"_s, MobileApp::label(screen)}, {u"route"_s, screen.name.toLower()}};
    return fill(u"AppNavigation.kt"_s, package,
                {{u"screens"_s, screens},
                 {u"hasItems"_s, !app.itemModels.isEmpty()},
                 {u"tabs"_s, tabs},
                 {u"hasTabs"_s, tabs.size() > 1},
                 {u"start"_s, app.screens.first().name.toLower()}});
}

QString KotlinTemplates::generateAppService(const QString& package, const MobileApp& app)
{
    const QStringList stored = app.storedModels();
    QJsonArray models;
    for (const QString& name : stored) {
        QJsonObject model = app.values({name}).first().toObject();
        // Writes the Kotlin expression that updates one field of a model containing the item. For
        // a required list `habits` with the identity `id`, that's `this.habits.map { if (it.id ==
        // item.id) item else it }`.
        const auto changed = [&](const FieldDefinition& field, bool isModelItself) {
            QString copy =
                isModelItself ? u"if (it.%1 == item.%1) item else it"_s.arg(model[u"identity"].toString()) : u"it"_s;
            // Attaches to the final `it`, so a model that contains itself gets `else
            // it.with(item)`, which also reaches items further down.
            if (!isModelItself || app.embeds(name, name))
                copy += u".with(item)"_s;
            // Only a required list does without `?`, because `generateModelFile` makes single
            // entities and optional fields nullable.
            const bool isList = field.type.kind == FieldType::Kind::entityList;
            return u"this.%1%2.%3 { %4 }"_s.arg(field.name, isList && field.isRequired ? u""_s : u"?"_s,
                                                isList ? u"map"_s : u"let"_s, copy);
        };
        model[u"holders"] = app.modelsEmbedding(name, stored, changed);
        models << model;
    }
    return fill(u"AppService.kt"_s, package, {{u"models"_s, models}});
}

QString KotlinTemplates::generateModelFile(const EntityDefinition& model, const QString& package)
{
    // Types and defaults.
    constexpr auto kinds = enumTable<FieldType::Kind, std::pair<QStringView, QStringView>>({
        {FieldType::Kind::entity, {u"%", u"null"}},
        {FieldType::Kind::entityList, {u"List<%>", u"emptyList()"}},
        {FieldType::Kind::string, {u"String", u"\"\""}},
        {FieldType::Kind::number, {u"Double", u"0.0"}},
        {FieldType::Kind::boolean, {u"Boolean", u"false"}},
        {FieldType::Kind::date, {u"String", u"LocalDate.now().toString()"}},
    });
    // The field that identifies an item has to be unique, even if the design calls it a number or text.
    const FieldDefinition* identity = MobileApp::identityOf(model);
    // The identity comes first and is a `String` with a random UUID. If the design has no such
    // field, it's called `id`.
    QJsonArray fields = {QJsonObject{{u"name"_s, identity ? identity->name : u"id"_s},
                                     {u"type"_s, u"String"_s},
                                     {u"default"_s, u"UUID.randomUUID().toString()"_s}}};
    for (const FieldDefinition& field : model.fields) {
        // Compares addresses, which works only as long as `identity` points into `model.fields`
        // and the loop doesn't copy the fields.
        if (&field == identity)
            continue;
        const auto& [form, value] = kinds[int(field.type.kind)];
        const QString type =
            form.toString().replace(u'%', field.type.entity.isEmpty() ? u"String"_s : field.type.entity);
        // An entity has no default but null, so it's nullable even if it's required. An optional
        // number becomes `Double?` with `null` instead of `0.0`.
        const bool mayBeMissing = !field.isRequired || field.type.kind == FieldType::Kind::entity;
        fields << QJsonObject{{u"name"_s, field.name},
                              {u"type"_s, mayBeMissing ? type + u'?' : type},
                              {u"default"_s, mayBeMissing ? u"null"_s : value.toString()}};
    }
    // Only a required date calls `LocalDate` in its default, since an optional one starts as null.
    const bool hasDay = std::ranges::any_of(model.fields, [](const FieldDefinition& field) {
        return field.type.kind == FieldType::Kind::date && field.isRequired;
    });
    return fill(u"Model.kt"_s, package, {{u"name"_s, model.name}, {u"hasDay"_s, hasDay}, {u"fields"_s, fields}});
}

QString KotlinTemplates::generateScreenSkeleton(const ScreenDefinition& screen, const QString& package,
                                                const MobileApp& app)
{
    const QJsonArray models = app.values(screen.modelsUsed);
    QJsonArray links;
    QStringList imported = screen.modelsUsed;
    for (const QString& name : screen.navigatesTo) {
        links << routeTo(name, app);
        imported << app.itemModels.value(name);
    }
    // Linked screens without an item leave empty names, and a model may be both used here and
    // passed on by a link.
    imported.removeAll(QString());
    imported.removeDuplicates();
    return fill(u"Screen.kt"_s, package,
                {{u"screen"_s, MobileValues::of(screen)},
                 {u"label"_s, MobileApp::label(screen)},
                 {u"parameters"_s, parameterValues(screen, app)},
                 {u"imported"_s, QJsonArray::fromStringList(imported)},
                 {u"lists"_s, isForm(screen) ? QJsonArray() : models},
                 {u"links"_s, links}});
}
