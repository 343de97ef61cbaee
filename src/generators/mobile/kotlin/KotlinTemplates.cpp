#include "generators/mobile/kotlin/KotlinTemplates.h"

#include "codegen/names/Identifier.h"
#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/MobileValues.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
QString fill(const QString& name, const QString& package, QJsonObject values)
{
    values[u"package"] = package;
    return MobileValues::fill(MobileFramework::kotlin, name, values);
}

QString routeOf(const QString& screen)
{
    return screen.toLower();
}

bool isForm(const ScreenDefinition& screen)
{
    static const QStringList words = u"editor add form detail details create new log"_s.split(u' ');
    return std::ranges::any_of(Identifier::words(screen.name),
                               [](const QString& word) { return words.contains(word); });
}
} // namespace

QString KotlinTemplates::generateMainActivity(const QString& appName, const QString& package, const MobileApp& app)
{
    const bool hasTabs = app.screens.size() > 1;
    return fill(u"MainActivity.kt"_s, package,
                {{u"title"_s, KotlinNames::toPascalCase(appName)},
                 {u"hasTabs"_s, hasTabs},
                 {u"rootPackage"_s, hasTabs ? u"navigation"_s : u"screens"_s},
                 {u"root"_s, hasTabs ? u"AppNavigation"_s : app.screens.first().name}});
}

QString KotlinTemplates::generateEmptyActivity(const QString& package)
{
    return fill(u"EmptyActivity.kt"_s, package, {});
}

QString KotlinTemplates::generateAppNavigation(const QString& package, const MobileApp& app)
{
    QJsonArray screens;
    for (const ScreenDefinition& screen : app.screens) {
        screens << QJsonObject{{u"name"_s, screen.name},
                               {u"label"_s, MobileApp::label(screen)},
                               {u"route"_s, routeOf(screen.name)},
                               {u"isStart"_s, screens.isEmpty()}};
    }
    return fill(u"AppNavigation.kt"_s, package,
                {{u"screens"_s, screens}, {u"start"_s, routeOf(app.screens.first().name)}});
}

QString KotlinTemplates::generateAppService(const QString& package, const MobileApp& app)
{
    return fill(u"AppService.kt"_s, package,
                {{u"hasEntities"_s, !app.models.isEmpty()}, {u"models"_s, app.values(app.storedModels())}});
}

QString KotlinTemplates::generateModelFile(const EntityDefinition& model, const QString& package)
{
    // Types and defaults, in the order of FieldType::Kind.
    constexpr std::pair<QStringView, QStringView> kinds[] = {{u"%", u"null"},        {u"List<%>", u"emptyList()"},
                                                             {u"String", u"\"\""},   {u"Int", u"0"},
                                                             {u"Boolean", u"false"}, {u"String", u"\"\""}};
    QJsonArray fields;
    for (const FieldDefinition& field : model.fields) {
        const auto& [form, value] = kinds[int(field.type.kind)];
        QString type = form.toString().replace(u'%', field.type.entity.isEmpty() ? u"String"_s : field.type.entity);
        if (!field.isRequired || field.type.kind == FieldType::Kind::entity)
            type += u'?';
        fields << QJsonObject{{u"name"_s, field.name}, {u"type"_s, type}, {u"default"_s, value.toString()}};
    }
    return fill(u"Model.kt"_s, package,
                {{u"name"_s, model.name}, {u"addsId"_s, !MobileApp::identityOf(model)}, {u"fields"_s, fields}});
}

QString KotlinTemplates::generateScreenSkeleton(const ScreenDefinition& screen, const QString& package,
                                                const MobileApp& app)
{
    const QJsonArray models = app.values(screen.modelsUsed);
    QJsonArray links;
    for (const QString& name : screen.navigatesTo)
        links << QJsonObject{{u"name"_s, name}, {u"route"_s, routeOf(name)}};
    return fill(u"Screen.kt"_s, package,
                {{u"screen"_s, MobileValues::of(screen)},
                 {u"label"_s, MobileApp::label(screen)},
                 {u"models"_s, models},
                 {u"lists"_s, isForm(screen) ? QJsonArray() : models},
                 {u"links"_s, links}});
}
