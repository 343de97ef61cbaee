/*
 * Turns a design into the JSON values that templates and prompts insert, and fills templates with
 * them. The values for a whole design contain those for each screen. All ways to fill a template
 * end in the overload that takes only a name, which puts the shared folder in front.
 */
#include "generators/mobile/MobileValues.h"

#include "codegen/names/Plural.h"
#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/MobileTraits.h"
#include "generators/mobile/ScreenFlow.h"
#include "generators/Templates.h"

#include <QDirIterator>

using namespace Qt::StringLiterals;

QJsonObject MobileValues::of(const ProjectDesign& design)
{
    // The design is const, so the bundle identifier is completed in a copy of the request.
    CodeGenerationRequest request = design.request;
    request.generateBundleId();
    // Kotlin gets the identifier as a package name, so this has to come after the identifier is
    // generated.
    if (request.mobileFramework == MobileFramework::kotlin)
        request.bundleId = KotlinNames::packageName(request.bundleId);
    QJsonArray entities;
    for (const EntityDefinition& entity : design.entities)
        entities << QJsonObject{{u"name"_s, entity.name}, {u"plural"_s, pluralize(entity.name)}};
    QJsonArray screens;
    for (const ScreenDefinition& screen : design.screens)
        screens << of(screen);
    return {{u"app"_s, QJsonObject{{u"name"_s, request.appName},
                                   {u"purpose"_s, design.requirements},
                                   {u"competitors"_s, request.competitors},
                                   {u"bundleId"_s, request.bundleId}}},
            {u"entities"_s, entities},
            {u"screens"_s, screens}};
}

QJsonObject MobileValues::of(const ScreenDefinition& screen)
{
    // An empty result of `itemOf` means that the screen isn't about a single item, so `takesItem`
    // is false.
    return {{u"name"_s, screen.name},
            {u"purpose"_s, screen.purpose},
            {u"models"_s, QJsonArray::fromStringList(screen.modelsUsed)},
            {u"modelsText"_s, screen.modelsUsed.join(u", ")},
            {u"takesItem"_s, !ScreenFlow::itemOf(screen).isEmpty()},
            {u"links"_s, QJsonArray::fromStringList(screen.navigatesTo)},
            {u"elements"_s, QJsonArray::fromStringList(screen.uiElements)},
            {u"elementsText"_s, screen.uiElements.join(u", ")}};
}

QString MobileValues::fill(MobileFramework framework, const QString& name, const QJsonObject& values)
{
    return fill(u"%1/%2"_s.arg(MobileTraits::of(framework).folder, name), values);
}

QString MobileValues::fill(const QString& name, const QJsonObject& values)
{
    return fillTemplate(u"mobile/"_s + name, values);
}

QMap<QString, QString> MobileValues::fillFolder(MobileFramework framework, const QString& folder,
                                                const QJsonObject& values)
{
    const QDir root(u":/generators/mobile/%1/%2"_s.arg(MobileTraits::of(framework).folder, folder));
    QMap<QString, QString> texts;
    for (QDirIterator files(root.path(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        // The path below the folder is the key in the result and also the end of the template's
        // name. With the folder "project", a file "a/b.txt" of Flutter gets the key "a/b.txt" and
        // is filled from "mobile/flutter/project/a/b.txt".
        const QString path = root.relativeFilePath(files.next());
        texts[path] = fill(framework, folder + u'/' + path, values);
    }
    return texts;
}
