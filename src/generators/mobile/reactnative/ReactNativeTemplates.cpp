#include "generators/mobile/reactnative/ReactNativeTemplates.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/reactnative/ReactNativeProject.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
QString fill(const QString& name, const QJsonObject& values)
{
    return MobileValues::fill(MobileFramework::reactNative, name, values);
}

/// Type and default, in the order of FieldType::Kind.
constexpr std::pair<QStringView, QStringView> fieldTypes[] = {{u"number", u"0"},      {u"number[]", u"[]"},
                                                              {u"string", u"''"},     {u"number", u"0"},
                                                              {u"boolean", u"false"}, {u"Date", u"new Date()"}};

QStringList componentsFor(const QStringList& uiElements)
{
    static const std::pair<QString, QStringList> rows[] = {{u"FlatList"_s, {u"list"_s}},
                                                           {u"ScrollView"_s, {u"scroll"_s}},
                                                           {u"TextInput"_s, {u"textfield"_s, u"input"_s}},
                                                           {u"TouchableOpacity"_s, {u"button"_s}},
                                                           {u"Image"_s, {}},
                                                           {u"Switch"_s, {u"toggle"_s}}};
    QStringList components = {u"View"_s, u"Text"_s, u"StyleSheet"_s, u"SafeAreaView"_s};
    for (const auto& [component, otherWords] : rows) {
        if (std::ranges::any_of(otherWords + QStringList{component},
                                [&](const QString& word) { return uiElements.contains(word, Qt::CaseInsensitive); }))
            components << component;
    }
    return components;
}

/// It is also the name of the tab's route, which can't be empty or that of another.
QString labelOf(const ScreenDefinition& screen, const QList<ScreenDefinition>& screens)
{
    const auto shortName = [](const ScreenDefinition& any) { return QString(any.name).remove(u"Screen"_s); };
    const QString label = shortName(screen);
    return label.isEmpty() || std::ranges::count(screens, label, shortName) > 1 ? screen.name : label;
}

/// On a Mac, Index.ts is the folder's index.ts.
QString fileStem(const EntityDefinition& entity)
{
    return entity.name.compare(u"index", Qt::CaseInsensitive) == 0 ? entity.name + u"Model"_s : entity.name;
}

/// An entity whose name the importing file needs for something else gets an alias.
QString importsOf(const QStringList& entities, QStringList taken = {})
{
    taken << u"AppService"_s << u"React"_s << u"Date"_s << u"Partial"_s << u"Promise"_s;
    QStringList imports;
    for (const QString& entity : entities)
        imports << (taken.contains(entity) ? u"%1 as %1Model"_s.arg(entity) : entity);
    return imports.join(u", ");
}
} // namespace

PlannedFile ReactNativeTemplates::modelFile(const EntityDefinition& entity)
{
    return {u"src/types/%1.ts"_s.arg(fileStem(entity)), FileRole::model, entity.name};
}

QList<PlannedFile> ReactNativeTemplates::fixedFiles(const ProjectDesign& design)
{
    QList<PlannedFile> files = {{u"App.tsx"_s, FileRole::entry},
                                {u"src/services/AppService.ts"_s, FileRole::service},
                                {u"src/types/index.ts"_s},
                                {u"src/services/index.ts"_s},
                                {u"src/screens/index.ts"_s}};
    std::ranges::transform(design.entities, std::back_inserter(files), modelFile);
    return files;
}

QString ReactNativeTemplates::generateModelFile(const EntityDefinition& entity)
{
    // An entity called Date or Partial hides the language's own in its file.
    const auto builtIn = [&](QStringView type) {
        return (type == entity.name ? u"globalThis."_s : QString()) + type.toString();
    };
    QJsonArray fields;
    for (const FieldDefinition& field : entity.fields) {
        const auto& [type, value] = fieldTypes[int(field.type.kind)];
        fields << QJsonObject{{u"name"_s, field.name},
                              {u"optional"_s, field.isRequired ? u""_s : u"?"_s},
                              {u"type"_s, builtIn(type)},
                              {u"default"_s, value.toString()}};
    }
    return fill(u"src/types/Entity.ts"_s,
                {{u"name"_s, entity.name}, {u"partial"_s, builtIn(u"Partial")}, {u"fields"_s, fields}});
}

QString ReactNativeTemplates::generateScreenSkeleton(const ScreenDefinition& screen, const ProjectDesign& design)
{
    const QStringList components = componentsFor(screen.uiElements);
    QJsonObject values = MobileValues::of(screen);
    values[u"components"] = QJsonArray::fromStringList(components);
    values[u"modelImports"] = importsOf(screen.modelsUsed, components);
    values[u"label"] = labelOf(screen, design.screens);
    values[u"loadsData"] =
        screen.purpose.contains(u"list", Qt::CaseInsensitive) || screen.purpose.contains(u"load", Qt::CaseInsensitive);
    return fill(u"src/screens/Screen.tsx"_s, values);
}

QString ReactNativeTemplates::getStaticFileContent(const QString& path, const ProjectDesign& design)
{
    QJsonArray screens;
    for (const ScreenDefinition& screen : design.screens)
        screens << QJsonObject{{u"name"_s, screen.name}, {u"label"_s, labelOf(screen, design.screens)}};
    QJsonArray entities;
    for (const EntityDefinition& entity : design.entities)
        entities << QJsonObject{{u"file"_s, fileStem(entity)}};
    return fill(path, {{u"projectName"_s, ReactNativeProject::sanitizeAppName(design.request.appName)},
                       {u"screens"_s, screens},
                       {u"hasTabs"_s, screens.size() > 1},
                       {u"entities"_s, entities},
                       {u"entityNames"_s, importsOf(namesOf(design.entities))}});
}
