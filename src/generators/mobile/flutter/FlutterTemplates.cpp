/*
 * Turns an app's design into the values for the Flutter templates, which `MobileValues::fill`
 * inserts into the text of a file. Each function collects its values, mostly as JSON, and returns
 * the finished text, without any state kept between calls. File and package names come from
 * `DartNames`.
 */
#include "generators/mobile/flutter/FlutterTemplates.h"

#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/MobileApp.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/ScreenFlow.h"

using namespace Qt::StringLiterals;

namespace {
QString fill(const QString& name, const QJsonObject& values)
{
    return MobileValues::fill(MobileFramework::flutter, name, values);
}
} // namespace

QString FlutterTemplates::generatePubspecYaml(const QString& appName)
{
    return fill(u"pubspec.yaml"_s, {{u"package"_s, DartNames::packageName(appName)},
                                    {u"description"_s, u"A Flutter application for %1."_s.arg(appName)}});
}

QString FlutterTemplates::generateMainDart(const QString& appName, const DartApp& app)
{
    QJsonArray screens;
    QStringList instances;
    for (const ScreenDefinition& screen : ScreenFlow::tabs(app.screens)) {
        screens << QJsonObject{{u"file"_s, DartNames::fileName(screen.name)}, {u"label"_s, MobileApp::label(screen)}};
        instances << screen.name + u"()"_s;
    }
    // A bar makes sense from two tabs on. With fewer, the app opens its first screen directly,
    // which is why `app.screens` must not be empty.
    const bool hasTabs = screens.size() > 1;
    return fill(u"lib/main.dart"_s, {{u"appName"_s, appName},
                                     {u"screens"_s, screens},
                                     {u"hasTabs"_s, hasTabs},
                                     {u"home"_s, hasTabs ? u"const NavigationShell"_s : app.screens.first().name},
                                     {u"instances"_s, instances.join(u", ")}});
}

QString FlutterTemplates::generateAppServiceSkeleton(const DartApp& app)
{
    QJsonArray models;
    for (const QString& name : app.storedModels)
        models << app.model(name).values();
    return fill(u"lib/services/app_service.dart"_s, {{u"models"_s, models}});
}

QString FlutterTemplates::generateModelFile(const DartModel& model)
{
    QJsonArray fields;
    // The text that shows a model starts with its id. With a single field `name`, it reads `id:
    // $id, name: $name`.
    QStringList shown = {u"id: $id"_s};
    for (const DartField& field : model.fields) {
        // An optional field gets a question mark in `declaredType`, but not in `type`, and goes
        // without `required`: `String` is declared as `String?`. The explicit `QString` gives both
        // branches the same type.
        fields << QJsonObject{{u"name"_s, field.name},
                              {u"key"_s, field.key},
                              {u"fromJson"_s, field.fromJson()},
                              {u"toJson"_s, field.toJson()},
                              {u"type"_s, field.type()},
                              {u"declaredType"_s, field.isRequired ? field.type() : QString(field.type() + u'?')},
                              {u"required"_s, field.isRequired ? u"required "_s : u""_s}};
        shown << u"%1: $%1"_s.arg(field.name);
    }
    QJsonArray imports;
    for (const QString& other : model.references()) {
        // A model may refer to itself, but its file doesn't have to import itself.
        if (other != model.name)
            imports << DartNames::fileName(other);
    }
    return fill(u"lib/models/model.dart"_s, {{u"name"_s, model.name},
                                             {u"imports"_s, imports},
                                             {u"fields"_s, fields},
                                             {u"shownFields"_s, shown.join(u", ")}});
}
