/*
 * Builds the JSON object from which the web templates are filled. entitiesWithPages() first
 * settles which entities get pages and how their fields are named, and of() then derives the
 * entity, board and dashboard values from that one list. WebProject calls both separately and
 * matches their results by position, so entitiesWithPages() has to give the same order each time
 * for the same design.
 */
#include "generators/web/WebValues.h"

#include "base/text/Text.h"
#include "codegen/design/entities/DataModel.h"
#include "codegen/names/AppIdentifier.h"
#include "codegen/names/NamesOf.h"
#include "generators/backend/Backends.h"
#include "generators/backend/Tables.h"
#include "generators/web/DashboardValues.h"
#include "generators/web/WebEntityValues.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {
/// With snake_case keys, "unitPrice" and "unit_price" are the same to the backend. The pages use the first of these
/// names for both, because they couldn't tell the values apart. Names that every record or account has take precedence.
void unifyNamesByKey(QList<EntityDefinition>& entities, const CodeGenerationRequest& request)
{
    // Maps a JSON key to the name chosen for it. It's shared by all entities, so a spelling from
    // the first entity also applies to the later ones.
    QHash<QString, QString> names;
    for (const QString& name : u"id createdAt updatedAt email username role"_s.split(u' '))
        names[jsonKey(name, request)] = name;
    for (EntityDefinition& entity : entities) {
        // A field called id is dropped, because it counts as already seen.
        QStringList seen = {u"id"_s};
        // The exchange empties the entity's list and hands the old one to the loop, so fields can
        // be added back while iterating.
        for (FieldDefinition field : std::exchange(entity.fields, {})) {
            const QString key = jsonKey(field.name, request);
            // With snake_case keys, "unit_price" after "unitPrice" becomes "unitPrice". In the
            // same entity it's then dropped as a duplicate, in another one it's kept under the new
            // name.
            field.name = names.value(key, field.name);
            names[key] = field.name;
            if (!seen.contains(field.name))
                entity.fields << field;
            seen << field.name;
        }
    }
}

/// Fields that the pages would rename when they convert names to snake_case and back: "unit_price",
/// "ISBN", "letzteÄnderung".
QJsonArray irregularNames(const ProjectDesign& design)
{
    static const QRegularExpression regular(u"^[a-z][a-zA-Z0-9]*$"_s);

    // Keyed by JSON key, so a field that several entities share is listed once, and sorted, so the
    // output doesn't depend on the order of the entities.
    QMap<QString, QString> names;
    for (const EntityDefinition& entity : WebValues::entitiesWithPages(design)) {
        for (const FieldDefinition& field : entity.fields) {
            if (!field.name.contains(regular))
                names[jsonKey(field.name, design.request)] = field.name;
        }
    }
    QJsonArray values;
    for (const auto& [key, name] : names.asKeyValueRange())
        values << QJsonObject{{u"key"_s, key}, {u"name"_s, name}};
    return values;
}

QJsonObject backendValues(const ProjectDesign& design)
{
    const CodeGenerationRequest& request = design.request;
    // Stays null unless the app is full stack. The pages then assume port 8080 and camelCase keys.
    const BackendTraits* backend = request.appType == AppType::fullStack ? &backendOf(request) : nullptr;
    const bool hasSnakeCaseKeys = backend && backend->hasSnakeCaseKeys;
    const int port = backend ? backend->port : 8080;
    return {{u"port"_s, port},
            {u"url"_s, u"http://localhost:%1"_s.arg(port)},
            {u"need"_s, backend
                            ? QString()
                            : u". This website needs a server at http://localhost:%1 that stores its data"_s.arg(port)},
            {u"apiUrl"_s, u"http://localhost:%1/api"_s.arg(port)},
            {u"naming"_s, hasSnakeCaseKeys ? u"snake_case"_s : u"camelCase"_s},
            {u"irregularNames"_s, hasSnakeCaseKeys ? irregularNames(design) : QJsonArray()}};
}

/// Values for the shared templates, which differ in a line or two between frameworks.
QJsonObject familyValues(const WebFamily& family)
{
    return {{u"name"_s, family.name},
            {u"isAngular"_s, family.framework == WebFramework::angular},
            {u"isReact"_s, family.framework == WebFramework::react},
            {u"isVue"_s, family.framework == WebFramework::vue},
            {u"isSvelte"_s, family.framework == WebFramework::svelte}};
}

QJsonObject appValues(const CodeGenerationRequest& request)
{
    // Replace colons, because they would separate the name from a build target. The name is also used for a folder,
    // which every build empties first.
    static const QRegularExpression separators(uR"([:/\\]|^\.*$)"_s);
    return {{u"name"_s, request.appName},
            {u"packageName"_s, AppIdentifier::npmName(request.appName)},
            {u"projectName"_s, inLowerCase(request.appName).replace(u' ', u'-').replace(separators, u"-"_s)},
            {u"purpose"_s, request.problemSolving},
            {u"earlierRequests"_s, QJsonArray::fromStringList(request.earlierRequests)},
            {u"hasAuth"_s, request.includeAuth},
            {u"hasDashboard"_s, request.includeDashboard}};
}
} // namespace

QJsonObject WebValues::of(const WebFamily& family, const ProjectDesign& design)
{
    const QList<EntityDefinition> shown = entitiesWithPages(design);
    // The template choice isn't enough: without a plan group for the board, the framework would
    // have no files for it, so no entity is marked.
    const bool hasBoard = design.request.webTemplate == WebTemplate::taskKanban &&
                          std::ranges::count(family.plan, WebCondition::withBoard, &WebPlanGroup::when) > 0;
    const QJsonArray entities = webEntityValues(family, shown, design.request.includeAuth, hasBoard);
    // Stays null if no entity is on the board. WebProject checks for an object to decide whether
    // withBoard applies.
    QJsonValue board;
    QJsonArray entitiesButUser;
    for (const QJsonValue& entity : entities) {
        if (entity[u"lower"] != u"user"_s)
            entitiesButUser << entity;
        if (entity[u"isOnBoard"].toBool())
            board = entity;
    }

    QJsonArray recent;
    // A list with one entry or none, so a template can repeat over it instead of testing for an
    // entity. The entry is a copy of the first entity whose references are replaced by its
    // firstReferences; the one in "entities" keeps its own.
    if (!entities.isEmpty()) {
        QJsonObject first = entities.first().toObject();
        first[u"references"] = first[u"firstReferences"];
        recent << first;
    }

    QJsonArray screens;
    for (const ScreenDefinition& screen : design.screens)
        screens << QJsonObject{{u"name"_s, screen.name}, {u"purpose"_s, screen.purpose}};
    return {{u"app"_s, appValues(design.request)},
            {u"framework"_s, displayName(family.framework).toString()},
            {u"family"_s, familyValues(family)},
            {u"backend"_s, backendValues(design)},
            {u"entities"_s, entities},
            {u"entityNames"_s, namesOf(design.entities).join(u", ")},
            {u"firstEntity"_s, entities.isEmpty() ? QJsonValue() : entities.first()},
            {u"recent"_s, recent},
            {u"entitiesButUser"_s, entitiesButUser},
            {u"firstButUser"_s, entitiesButUser.isEmpty() ? QJsonValue() : entitiesButUser.first()},
            {u"board"_s, board},
            {u"dashboard"_s, dashboardValues(shown)},
            {u"screens"_s, screens}};
}

QList<EntityDefinition> WebValues::entitiesWithPages(const ProjectDesign& design)
{
    QList<EntityDefinition> entities =
        DataModel::withLabeledReferences(DataModel::withoutMirroredLists(design.entities));
    // With logins, accounts take the place of a user entity, so it gets no pages of its own. The
    // comparison ignores letter case.
    if (design.request.includeAuth) {
        entities = DataModel::withAuthRenamed(entities);
        entities.removeIf([](const EntityDefinition& entity) { return entity.name.toLower() == u"user"; });
    }
    // Comes last, so the fields of a removed entity can't decide how the remaining ones are
    // spelled.
    if (design.request.appType == AppType::fullStack)
        unifyNamesByKey(entities, design.request);
    return entities;
}
