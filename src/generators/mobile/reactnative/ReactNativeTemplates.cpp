/*
 * Decides which files a React Native project consists of, and fills their templates with values
 * from the design. fixedFiles lists all files but the screens. The three generators, for models,
 * screens and the remaining fixed files, each turn their part of the design into JSON and end in
 * fill(). They share the helpers that settle file names, aliases and the names for an entity's
 * records, because the generated files import each other and have to agree on them.
 */
#include "generators/mobile/reactnative/ReactNativeTemplates.h"

#include "base/EnumTable.h"
#include "codegen/names/Identifier.h"
#include "codegen/names/Plural.h"
#include "generators/mobile/MobileApp.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/ScreenFlow.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
QString fill(const QString& name, const QJsonObject& values)
{
    return MobileValues::fill(MobileFramework::reactNative, name, values);
}

/// Types and defaults. References are stored as ids, so that an item is the same everywhere.
constexpr auto fieldTypes = enumTable<FieldType::Kind, std::pair<QStringView, QStringView>>({
    {FieldType::Kind::entity, {u"%1", u"''"}},
    {FieldType::Kind::entityList, {u"%1[]", u"[]"}},
    {FieldType::Kind::string, {u"string", u"''"}},
    {FieldType::Kind::number, {u"number", u"0"}},
    {FieldType::Kind::boolean, {u"boolean", u"false"}},
    {FieldType::Kind::date, {u"%1", u"new %1()"}},
});

QStringList componentsFor(const QStringList& uiElements)
{
    // Each component has further words that stand for it, and its own name counts as well, so
    // Image needs none. "Button" and "list" give View, Text, StyleSheet, FlatList and
    // TouchableOpacity: the order is that of the rows, and no component appears twice.
    static const std::pair<QString, QStringList> rows[] = {{u"FlatList"_s, {u"list"_s}},
                                                           {u"ScrollView"_s, {u"scroll"_s}},
                                                           {u"TextInput"_s, {u"textfield"_s, u"input"_s, u"form"_s}},
                                                           {u"TouchableOpacity"_s, {u"button"_s}},
                                                           {u"Image"_s, {}},
                                                           {u"Switch"_s, {u"toggle"_s}}};
    QStringList components = {u"View"_s, u"Text"_s, u"StyleSheet"_s};
    for (const auto& [component, otherWords] : rows) {
        if (std::ranges::any_of(otherWords + QStringList{component},
                                [&](const QString& word) { return uiElements.contains(word, Qt::CaseInsensitive); }))
            components << component;
    }
    return components;
}

/// On a Mac, Index.ts would be the same file as the folder's index.ts.
QString fileStem(const QString& entity)
{
    // Only the file is renamed, to `IndexModel.ts`. The entity inside keeps its name.
    return entity.compare(u"index", Qt::CaseInsensitive) == 0 ? entity + u"Model"_s : entity;
}

/// An entity gets an alias if the importing file needs its name for something else.
QString localName(const QString& entity, const QStringList& takenNames = {})
{
    // The fixed list has names that the generated code needs for itself, and callers add those of
    // the file at hand. `Date` becomes `DateModel` everywhere, but `Image` becomes `ImageModel`
    // only where the Image component is imported.
    static const QStringList names = u"AppService React Date Partial Promise Records SafeAreaView"_s.split(u' ');
    return takenNames.contains(entity) || names.contains(entity) ? entity + u"Model"_s : entity;
}

QString importsOf(const QStringList& entities, const QStringList& takenNames = {})
{
    QStringList imports;
    for (const QString& entity : entities) {
        const QString name = localName(entity, takenNames);
        // Task and Date give "Task, Date as DateModel", ready to go between the braces of an
        // import.
        imports << (name == entity ? name : u"%1 as %2"_s.arg(entity, name));
    }
    return imports.join(u", ");
}

/// The names that the service and the screens use for an entity's records.
QJsonObject valuesOf(const QString& entity)
{
    const QString list = Identifier::variableFrom(entity) + u"List"_s;
    // `name` is what the entity's file exports, `type` is the alias for it, and `file` is the stem
    // of its path. Mixing them up breaks entities such as Date or Index.
    return {{u"name"_s, entity},
            {u"type"_s, localName(entity)},
            {u"plural"_s, pluralize(entity)},
            {u"list"_s, list},
            {u"setter"_s, QString(u"set"_s + entity + u"List"_s)},
            {u"file"_s, fileStem(entity)}};
}
} // namespace

PlannedFile ReactNativeTemplates::modelFile(const EntityDefinition& entity)
{
    // The path uses the changed stem, but the last value stays the real name of the entity.
    return {u"src/types/%1.ts"_s.arg(fileStem(entity.name)), FileRole::model, entity.name};
}

QList<PlannedFile> ReactNativeTemplates::fixedFiles(const ProjectDesign& design)
{
    QList<PlannedFile> files = {{u"App.tsx"_s, FileRole::entry},
                                {u"src/components/withCurrentTime.tsx"_s},
                                {u"src/services/AppService.ts"_s, FileRole::service},
                                {u"src/services/Records.ts"_s},
                                {u"src/services/numbers.ts"_s},
                                {u"src/types/index.ts"_s},
                                {u"src/services/index.ts"_s},
                                {u"src/screens/index.ts"_s},
                                {u"__tests__/App.test.tsx"_s}};
    // The result depends on the design alone, so callers can build the list again and compare a
    // planned file with it.
    std::ranges::transform(design.entities, std::back_inserter(files), modelFile);
    return files;
}

QString ReactNativeTemplates::generateModelFile(const EntityDefinition& entity)
{
    QStringList references;
    QJsonArray imports;
    for (const FieldDefinition& field : entity.fields) {
        const QString other = field.type.entity;
        // An entity that refers to itself needs no import, and one that is used twice must not be
        // imported twice. A Task with an owner and a reviewer of type User, and a parent Task,
        // imports just User.
        if (other.isEmpty() || other == entity.name || references.contains(other))
            continue;
        references << other;
        imports << QJsonObject{{u"name"_s, other}, {u"file"_s, fileStem(other)}};
    }
    // An entity called Date or Partial hides the built-in type in its own file, and wherever it's imported.
    const auto builtIn = [&](const QString& type) {
        // An entity called Date, or a reference to one, turns the built-in type into
        // `globalThis.Date`. All other files keep the short name.
        return type == entity.name || references.contains(type) ? u"globalThis."_s + type : type;
    };
    QJsonArray fields;
    for (const FieldDefinition& field : entity.fields) {
        // The type and the default may both contain `%1`, which stands for `inner`. A list of User
        // gives `User['id'][]` and `[]`, and a date gives `Date` and `new Date()`. Optional fields
        // get a `?` and an empty default.
        const auto& [type, value] = fieldTypes[int(field.type.kind)];
        // `['id']` takes the type of the id from the other interface, so it follows any change
        // there. A reference that names no entity falls back to `string`.
        const QString inner = field.type.kind == FieldType::Kind::date ? builtIn(u"Date"_s)
                              : field.type.entity.isEmpty()            ? u"string"_s
                                                                       : field.type.entity + u"['id']"_s;
        // Optional fields are missing until the user fills them in.
        fields << QJsonObject{{u"name"_s, field.name},
                              {u"optional"_s, field.isRequired ? u""_s : u"?"_s},
                              {u"type"_s, type.toString().replace(u"%1"_s, inner)},
                              {u"default"_s, field.isRequired ? value.toString().replace(u"%1"_s, inner) : QString()}};
    }
    // Partial and Date go through builtIn() even if no field has a date, because the template
    // receives both names in any case.
    return fill(u"src/types/Entity.ts"_s, {{u"name"_s, entity.name},
                                           {u"imports"_s, imports},
                                           {u"partial"_s, builtIn(u"Partial"_s)},
                                           {u"date"_s, builtIn(u"Date"_s)},
                                           {u"fields"_s, fields}});
}

QString ReactNativeTemplates::generateScreenSkeleton(const ScreenDefinition& screen, const ProjectDesign& design)
{
    const QStringList components = componentsFor(screen.uiElements);
    const QString item = ScreenFlow::itemOf(screen);
    // The hooks follow from what the screen does: useNavigation comes with links to other screens,
    // and useRoute with an item that the screen is opened for. An import without a use would be a
    // linter finding.
    QStringList hooks = {u"useFocusEffect"_s};
    if (!screen.navigatesTo.isEmpty())
        hooks << u"useNavigation"_s;
    if (!item.isEmpty())
        hooks << u"useRoute"_s;
    QJsonArray models;
    for (const QString& entity : MobileApp::modelsFor(screen, design.entities))
        models << valuesOf(entity);
    // Starts with the screen's own models. The loop adds those that only a linked screen shows.
    QStringList imported = screen.modelsUsed;
    QJsonArray links;
    for (const QString& link : screen.navigatesTo) {
        // The result of find() is dereferenced at once, so each link has to be the name of a
        // screen in the design.
        const QString openedModel =
            ScreenFlow::itemOf(*std::ranges::find(design.screens, link, &ScreenDefinition::name));
        if (!openedModel.isEmpty() && !imported.contains(openedModel))
            imported << openedModel;
        // Takes the same `components` as importsOf() below, so both arrive at the same alias. If
        // this screen shows an Image component and the link opens an entity called Image, both say
        // `ImageModel`. A link that opens no item keeps an empty string.
        links << QJsonObject{{u"name"_s, link},
                             {u"item"_s, openedModel.isEmpty() ? openedModel : localName(openedModel, components)}};
    }
    QJsonObject values = MobileValues::of(screen);
    // Set after MobileValues::of(), so these values win if a key exists in both.
    values[u"components"] = QJsonArray::fromStringList(components);
    values[u"navigationImports"] = hooks.join(u", ");
    values[u"modelImports"] = importsOf(imported, components);
    values[u"models"] = models;
    values[u"item"] = item;
    values[u"links"] = links;
    return fill(u"src/screens/Screen.tsx"_s, values);
}

QString ReactNativeTemplates::getStaticFileContent(const QString& path, const ProjectDesign& design)
{
    // The values are the same for each path, and the path itself selects the template.
    const QList<ScreenDefinition> linked = ScreenFlow::linked(design.screens);
    const auto valuesOfAll = [](const QList<ScreenDefinition>& screens) {
        QJsonArray values;
        for (const ScreenDefinition& screen : screens) {
            values << QJsonObject{{u"name"_s, screen.name},
                                  {u"label"_s, MobileApp::label(screen)},
                                  {u"takesItem"_s, !ScreenFlow::itemOf(screen).isEmpty()}};
        }
        return values;
    };
    const QList<ScreenDefinition> tabs = ScreenFlow::tabs(linked);
    // A single tab isn't worth a tab bar, so it needs two. With the tabs Home and Settings, a
    // third screen Detail is all that remains in `others`. With one tab or none, `others` keeps
    // every screen, so that none becomes unreachable.
    const bool hasTabs = tabs.size() > 1;
    QList<ScreenDefinition> others = linked;
    if (hasTabs)
        others.removeIf([&](const ScreenDefinition& screen) { return tabs.contains(screen); });
    QJsonArray entities;
    QStringList serviceImports;
    for (const EntityDefinition& entity : design.entities) {
        entities << valuesOf(entity.name);
        // Adds the type and its factory: "Task, createTask", or "Date as DateModel, createDate".
        serviceImports << importsOf({entity.name}) << u"create"_s + entity.name;
    }
    return fill(path, {{u"screens"_s, valuesOfAll(linked)},
                       {u"tabs"_s, valuesOfAll(tabs)},
                       {u"others"_s, valuesOfAll(others)},
                       {u"hasTabs"_s, hasTabs},
                       {u"entities"_s, entities},
                       {u"entityImports"_s, serviceImports.join(u", ")}});
}
